#pragma once

#include "engine/assets/Data.h"
#include "engine/core/Service.h"
#include "sdk/uikit/Names.h"
#include "sdk/uikit/theme/KivoFontFamily.h"
#include <map>

namespace sdk
{

// How pages look, by names. `KivoColorScheme`, `TileTheme`, `RatingTheme` and their like are names in
// `colors`; styles of texts, icons, containers and buttons are all `styles`, and so are an app's own
// records, which it reads with FromJson.
struct KivoThemeData
{
    std::map<std::string, Color> colors;            // for all templates: "color": "Ink"
    std::map<std::string, engine::JsonText> styles; // as in templates: {"font": {"color": "Ink"}}
    KivoFontFamily fontFamily;

    void Fields(auto& field)
    {
        field("colors", colors), field("styles", styles), field("fontFamily", fontFamily);
    }
};

// All themes of the app, from Resources/KivoTheme.json. One of them holds. What it lacks in colours it has
// from the one that the file names as "current".
class KivoTheme : public engine::Service
{
public:
    static KivoTheme& Instance() { return engine::The<KivoTheme>(); }
    KivoTheme();
    ~KivoTheme() override;

    // For all that is opened from then on, up to the end of the program. Where a style was applied by its
    // code, it changes at once.
    void SetCurrentTheme(const std::string& themeName);
    Signal<> OnThemeChanged;

    std::vector<std::string> GetThemeNames() const;
    const std::string& CurrentTheme() const { return _current; }
    const KivoThemeData& Current() const;                              // an empty one when there is none
    const KivoThemeData* GetTheme(const std::string& themeName) const; // null: there is none

    // "title" is a style of the current theme, "Dark:title" one of another. Null: there is none.
    const engine::JsonText* FindStyle(const std::string& styleCode) const;

private:
    void NameColors() const;

    std::map<std::string, KivoThemeData> _themes;
    std::string _first, _current;
};

// Lays a style over a node. False: there is none of that code, or it has a mistake, which the log tells.
bool ApplyStyle(Ref<Node> node, const std::string& styleCode);

// Looks as a style says, and follows when another theme is chosen. All widgets of the kit are one, and
// "KivoUIBase": {"styleCode": "title"} makes one of any node.
class KivoUIBase : public Component
{
public:
    KivoUIBase();

    void SetStyleCode(const std::string& styleCode);

private:
    std::string _styleCode = Setting("styleCode", "");
};

} // namespace sdk
