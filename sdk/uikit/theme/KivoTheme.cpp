/*
 * Loads the kit's theme and the app's themes, publishes the current colors and font to the engine,
 * and looks up styles for nodes. Lookups go from the specific to the general: the current or named
 * theme first, then the kit's, and for colors the default theme in between. Themes are found by
 * name each time, so a switch only changes _current, registers again and raises the signal.
 */
#include "sdk/uikit/theme/KivoTheme.h"

#include "engine/assets/Assets.h"
#include "engine/templates/Template.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk
{

using NamedThemes = std::vector<std::pair<std::string, KivoThemeData>>;

// Reads a record into a vector instead of a map to keep the order of the file, on which
// GetThemeNames and the fallback to the first theme depend.
static void Read(const engine::Data& data, NamedThemes& themes)
{
    engine::json::Expect(engine::json::Shape::Record, data);
    for (int i = 0; i < engine::json::Count(data); ++i)
        engine::Read(engine::json::Element(data, i),
                     themes.emplace_back(engine::json::KeyOf(data, i), KivoThemeData()).second);
}

namespace
{
struct ThemeFile
{
    std::string current;
    NamedThemes themes;

    void Fields(auto& field) { field("current", current), field("themes", themes); }
};
} // namespace

// A failure is logged and the record is returned all the same, so the constructor can go on with
// what it has.
template <class Record> static Record ReadRecord(const std::string& path)
{
    Record record;
    const engine::JsonResult read = engine::FromJson(engine::Assets::Bytes(path), record);
    if (!read.error.empty())
        Log::E("Can not found <KivoUIThemeCollector>: " + path + ": " + read.error);
    return record;
}

KivoTheme::KivoTheme()
{
    _kitTheme = ReadRecord<KivoThemeData>("Assets/Kivo/UI/theme.json");
    ThemeFile file = ReadRecord<ThemeFile>("Resources/KivoTheme.json");
    _themes = std::move(file.themes);
    _default = _current = file.current;
    // If the file names "Dark" but has only "Light", both the default and the current theme become
    // "Light". Without any themes the name stays, and Current() gives the empty theme.
    if (!_themes.empty() && !GetTheme(_current))
    {
        _current.empty() ? Log::W("No theme is currently selected!")
                         : Log::E("Current theme '" + _current + "' not found!");
        _default = _current = _themes.front().first;
    }
    for (const auto& [name, theme] : _themes)
        if (theme.colors.empty())
            Log::W("The theme '" + name + "' has no colors");
    Register();
}

// Restores the default colors. Otherwise the next game in this process would change them when it starts,
// which drops all cached templates, possibly while one of them is being created.
KivoTheme::~KivoTheme()
{
    _current = _default;
    Register();
}

void KivoTheme::SetCurrentTheme(const std::string& themeName)
{
    if (!GetTheme(themeName))
        return Log::E("Cannot set current theme: Theme '" + themeName + "' not found!");
    _current = themeName;
    // Comes before the signal, so that pages which its handlers create again get the new colors.
    Register();
    OnThemeChanged();
}

void KivoTheme::Register() const
{
    // A map's insert keeps existing keys, so the order sets the precedence: an "Ink" of the
    // current theme wins over that of the default theme, which wins over the kit's.
    std::map<std::string, Color> colors = Current().colors;
    if (const KivoThemeData* defaultTheme = GetTheme(_default))
        colors.insert(defaultTheme->colors.begin(), defaultTheme->colors.end());
    colors.insert(_kitTheme.colors.begin(), _kitTheme.colors.end());
    engine::RegisterColors(std::move(colors));
    if (const KivoFont* font = FontFamily().GetFontForWeight(FontWeight::W700))
        engine::RegisterFont(font->font);
}

std::vector<std::string> KivoTheme::GetThemeNames() const
{
    std::vector<std::string> names;
    for (const auto& [name, theme] : _themes)
        names.push_back(name);
    return names;
}

const KivoThemeData* KivoTheme::GetTheme(const std::string& themeName) const
{
    auto theme = std::ranges::find(_themes, themeName, &std::pair<std::string, KivoThemeData>::first);
    return theme == _themes.end() ? nullptr : &theme->second;
}

const KivoThemeData& KivoTheme::Current() const
{
    // Static, because the function returns a reference that has to stay valid after the call.
    static const KivoThemeData none;
    const KivoThemeData* theme = GetTheme(_current);
    return theme ? *theme : none;
}

const KivoFontFamily& KivoTheme::FontFamily() const
{
    const KivoFontFamily& family = Current().fontFamily;
    return family.weightVariants.empty() ? KivoFontFamily::GetArialFontFamily() : family;
}

const engine::JsonText* KivoTheme::FindStyle(const std::string& styleCode) const
{
    auto find = [](const KivoThemeData& theme, const std::string& name) {
        auto style = theme.styles.find(name);
        return style == theme.styles.end() ? nullptr : &style->second;
    };
    // The whole code is tried before it is split, so a style that is itself named "a:b" is found
    // here.
    if (const engine::JsonText* style = find(Current(), styleCode)) // style names can contain a colon
        return style;
    if (const size_t colon = styleCode.find(':'); colon != styleCode.npos)
    {
        // A leading colon, as in ":title", means the current theme. An unknown theme name gives
        // nullptr, and the search goes on in the kit's theme.
        const KivoThemeData* theme = colon == 0 ? &Current() : GetTheme(styleCode.substr(0, colon));
        const std::string name = styleCode.substr(colon + 1);
        // Text after a second colon is ignored: "Dark:title:x" looks for "title" in "Dark".
        if (const engine::JsonText* style = theme ? find(*theme, name.substr(0, name.find(':'))) : nullptr)
            return style;
    }
    // Searches for the full code, so a "Dark:title" that is missing in "Dark" does not fall back
    // to the kit's "title".
    return find(_kitTheme, styleCode);
}

bool ApplyStyle(Ref<Node> node, const std::string& styleCode)
{
    const engine::JsonText* style = KivoTheme::Instance().FindStyle(styleCode);
    // Keeps a mistake in a style from throwing out of the constructor of KivoUIBase, which would
    // stop the creation of the widget.
    try
    {
        if (style)
            engine::SetMembers(*node, style->text);
        // The pointer becomes the result: a missing style gives false without a log entry.
        return style;
    }
    catch (const std::exception& error)
    {
        Log::E("The style '" + styleCode + "' has a mistake", "", &error);
        return false;
    }
}

KivoUIBase::KivoUIBase()
{
    ApplyStyle(node, _styleCode);
}

void KivoUIBase::SetStyleCode(const std::string& styleCode)
{
    _styleCode = styleCode;
    ApplyStyle(node, _styleCode);
}

} // namespace sdk
