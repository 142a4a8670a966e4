#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

enum class FontWeight { W100, W200, W300, W400, W500, W600, W700, W800, W900 }; // thin to black

struct KivoFont
{
    FontWeight fontWeight = FontWeight::W400;
    std::string font; // for Font::family

    void Fields(auto& field) { field("fontWeight", fontWeight), field("font", font); }
};

// A font family with one font per weight. The engine replaces fonts that aren't installed, and logs that.
struct KivoFontFamily
{
    std::string familyName;
    bool isVariableFont = false; // the first font is used for all weights
    std::vector<KivoFont> weightVariants;

    // Returns the font with the nearest weight, the first of two equally near ones; nullptr if it has none.
    const KivoFont* GetFontForWeight(FontWeight weight) const;

    static const KivoFontFamily& GetArialFontFamily(); // fallback for themes without a font family

    void Fields(auto& field)
    {
        field("familyName", familyName), field("isVariableFont", isVariableFont);
        field("weightVariants", weightVariants);
    }
};

// Sets the font of its node's text: a weight of the theme's font family.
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
