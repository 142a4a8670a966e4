/*
 * Picks a font for a weight and applies it to a node's text. The adapter applies it once when it
 * is created and again after each change of weight or family, but does not listen for theme
 * changes itself.
 */
#include "sdk/uikit/theme/KivoFontFamily.h"

#include "sdk/core/log/Log.h"
#include "sdk/uikit/theme/KivoTheme.h"
#include <algorithm>

namespace sdk
{

const KivoFont* KivoFontFamily::GetFontForWeight(FontWeight weight) const
{
    if (isVariableFont && !weightVariants.empty())
        return &weightVariants.front();
    const KivoFont* nearest = nullptr;
    auto distance = [&](const KivoFont& variant) { return std::abs(int(variant.fontWeight) - int(weight)); };
    // Entries without a font name are skipped. For W500, a family with W400 and W700 gives W400,
    // at distance 1 against 2.
    for (const KivoFont& variant : weightVariants)
        if (!variant.font.empty() && (!nearest || distance(variant) < distance(*nearest)))
            nearest = &variant;
    if (!nearest)
        Log::W(engine::Format("Font Family '{0}': No valid font found for weight {1}", familyName, weight));
    return nearest;
}

const KivoFontFamily& KivoFontFamily::GetArialFontFamily()
{
    static const KivoFontFamily family{
        "Arial", false, {{FontWeight::W400, "Noto Sans"}, {FontWeight::W700, "Noto Sans"}}};
    return family;
}

FontFamilyAdapter::FontFamilyAdapter()
{
    ApplyFontSettings();
}

void FontFamilyAdapter::SetFontWeight(FontWeight weight)
{
    _weight = weight;
    ApplyFontSettings();
}

void FontFamilyAdapter::SetCustomFontFamily(const KivoFontFamily& family)
{
    _custom = family;
    ApplyFontSettings();
}

void FontFamilyAdapter::ApplyFontSettings()
{
    // A custom family counts only if it has variants, so setting an empty one returns to the
    // theme's.
    const KivoFontFamily& family =
        _custom.weightVariants.empty() ? KivoTheme::Instance().FontFamily() : _custom;
    const KivoFont* font = family.GetFontForWeight(_weight);
    // The node keeps the font it had.
    if (!font)
        return;
    node.font.family = font->font;
    // A variable font is judged by the requested weight, others by the weight found. With W400 and
    // W700, a request for W600 finds W700 and is bold, while W500 finds W400 and is not.
    node.font.bold = (family.isVariableFont ? _weight : font->fontWeight) >= FontWeight::W600;
}

} // namespace sdk
