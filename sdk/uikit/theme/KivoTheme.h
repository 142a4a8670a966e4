#pragma once

#include "engine/assets/Data.h"
#include "engine/tree/Service.h"
#include "sdk/uikit/UsingEngine.h"
#include "sdk/uikit/theme/KivoFontFamily.h"
#include <map>

namespace sdk
{

// A theme: colors, styles and a font family, by name. Styles apply to texts, icons, containers and buttons.
// The UI kit's templates look for some, like "dialog" and "tile_s2": see "styleCode" in assets/Resources. An
// app can also store its own records as styles, and read them with FromJson.
struct KivoThemeData
{
    std::map<std::string, Color> colors;            // names for all templates: "color": "Ink"
    std::map<std::string, engine::JsonText> styles; // syntax of templates: {"font": {"color": "Ink"}}
    KivoFontFamily fontFamily;

    void Fields(auto& field)
    {
        field("colors", colors), field("styles", styles), field("fontFamily", fontFamily);
    }
};

// The app's themes, from Resources/KivoTheme.json, and the current one. Colors that it doesn't define come
// from the default theme, which the file names as "current". Texts have the font for W700 of its font family.
// Assets/Kivo/UI/theme.json has the colors and styles that the UI kit itself needs, for themes without them.
class KivoTheme : public engine::Service
{
public:
    static KivoTheme& Instance() { return engine::The<KivoTheme>(); }
    KivoTheme();
    ~KivoTheme() override;

    // Applies to everything that is created from then on, until the program ends. Pages that are open keep
    // their look: to change it, create them again when OnThemeChanged is raised.
    void SetCurrentTheme(const std::string& themeName);
    Signal<> OnThemeChanged;

    std::vector<std::string> GetThemeNames() const; // in the order of the file
    const std::string& CurrentTheme() const { return _current; }
    const KivoThemeData& Current() const;                              // an empty theme if there is none
    const KivoThemeData* GetTheme(const std::string& themeName) const; // nullptr if there is none
    const KivoFontFamily& FontFamily() const; // of the current theme, or else the built-in one

    // "title" is a style of the current theme, or else of the UI kit, "Dark:title" one of the theme "Dark".
    // nullptr if missing.
    const engine::JsonText* FindStyle(const std::string& styleCode) const;

private:
    void Register() const; // colors and font, for new nodes

    KivoThemeData _kitTheme; // for what the app's themes don't define
    std::vector<std::pair<std::string, KivoThemeData>> _themes;
    std::string _default, _current;
};

// Applies a style to a node. Returns false if there is no such style, or if it is invalid, which is logged.
bool ApplyStyle(Ref<Node> node, const std::string& styleCode);

// Applies a style of the current theme to its node. Base class of the UI kit's widgets.
// Templates can add it to any node: "KivoUIBase": {"styleCode": "title"}.
class KivoUIBase : public Component
{
public:
    KivoUIBase();

    void SetStyleCode(const std::string& styleCode);

private:
    std::string _styleCode = Setting("styleCode", "");
};

} // namespace sdk
