#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

enum class FontWeight { W100, W200, W300, W400, W500, W600, W700, W800, W900 }; // thin to black

struct KivoFont
{
    FontWeight fontWeight = FontWeight::W400;
    std::string font; // for Font::family

    void Fields(auto& field) { field("fontWeight", fontWeight), field("font", font); }
};

// Fonts that belong together, one for each weight. Another one takes the place of a font that is missing, and
// the log says so.
struct KivoFontFamily
{
    std::string familyName;
    bool isVariableFont = false; // its first font serves all weights
    std::vector<KivoFont> weightVariants;

    // That weight, or the nearest; of two the one that comes first. None: the family has no fonts.
    const KivoFont* GetFontForWeight(FontWeight weight) const;

    static const KivoFontFamily& GetArialFontFamily(); // when a theme has none: any plain one, and its bold

    void Fields(auto& field)
    {
        field("familyName", familyName), field("isVariableFont", isVariableFont);
        field("weightVariants", weightVariants);
    }
};

// Writes its node's text in a weight of the theme's family. SetFontWeight is `SetFontThin` to `SetFontBlack`.
class FontFamilyAdapter : public Component
{
public:
    FontFamilyAdapter();

    void SetFontWeight(FontWeight weight);
    void SetCustomFontFamily(const KivoFontFamily& family); // instead of the theme's

private:
    void ApplyFontSettings();

    FontWeight _weight = Setting("currentFontWeight", FontWeight::W400);
    KivoFontFamily _custom = Setting("customFontFamily", KivoFontFamily());
};

} // namespace sdk
