#include "ScreenPlayer.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIButtonClickScaleEffect.h"
#include "framework/ui/UIKit.h"
#include "game/flow/EventDefines.h"
#include "game/screens/FreeCoinsView.h"
#include "game/screens/GameBuyItemView.h"
#include "game/screens/ReliveView.h"
#include "game/screens/StageResultView.h"
#include <algorithm>
#include <set>

namespace game
{
namespace
{

// One place on the screen where a text is, or a button.
struct Spot
{
    std::string name;
    Ref<Node> node;
    Rect area;
};

bool Overlap(const Rect& a, const Rect& b)
{
    constexpr float Slack = 4;
    return a.min.x + Slack < b.max.x && b.min.x + Slack < a.max.x && a.min.y + Slack < b.max.y &&
           b.min.y + Slack < a.max.y;
}

Rect ToWorld(const Node& node, const Rect& area)
{
    Vec2 a = node.ToWorld(area.min), b = node.ToWorld(area.max);
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

bool IsBelow(Ref<Node> node, const Ref<Node>& above)
{
    while (node && node != above)
        node = node->Parent();
    return bool(node);
}

// Looks for what a player would call ugly or can't reach: texts that don't fit, that lie on one another or on
// a button, buttons that are too small for a finger, and whatever of these is not all on the screen.
class Critic
{
public:
    void Look(const std::string& where)
    {
        _where = where;
        _texts.clear();
        _buttons.clear();
        _icons.clear();
        Visit(App::UI->GetTopUI()->node, "", 1, false);
        for (size_t i = 0; i < _texts.size(); ++i)
        {
            for (size_t k = i + 1; k < _texts.size(); ++k)
                if (Overlap(_texts[i].area, _texts[k].area))
                    Blame(_texts[i], "lies on " + _texts[k].name);
            for (const Spot& button : _buttons)
                if (!IsBelow(_texts[i].node, button.node) && !IsBelow(button.node, _texts[i].node) &&
                    Overlap(_texts[i].area, button.area))
                    Blame(_texts[i], "lies on the button " + button.name);
            for (const Spot& icon : _icons)
                if (!IsBelow(_texts[i].node, icon.node) && Overlap(_texts[i].area, icon.area))
                    Blame(_texts[i], "lies on the picture " + icon.name);
        }
    }

private:
    void Blame(const Spot& spot, const std::string& fault)
    {
        if (_blamed.insert(spot.name + fault).second) // once for all screens
            ADD_FAILURE() << _where << ": " << spot.name << " " << fault << "  \"" << spot.node->text << '"';
    }

    void Visit(Node& node, const std::string& path, float alpha, bool scrolls)
    {
        alpha *= node.alpha;
        Spot spot{path + "/" + node.name, node, ToWorld(node, node.Area())};
        const bool isButton = IsButton(node);
        if (!node.text.empty())
            spot.area = ToWorld(node, AreaOfText(spot));
        if (node.Visible() && alpha > 0 && (isButton || !node.text.empty()))
        {
            if (!scrolls && !IsOnScreen(spot.area))
                Blame(spot, "is not all on the screen");
            if (!node.text.empty())
                _texts.push_back(spot);
        }
        if (isButton && node.Visible())
        {
            spot.area = ReachOf(node);
            Vec2 size = spot.area.Size();
            if (size.x < 119 || size.y < 119)
                Blame(spot, Format("is a button of only {0} x {1}", size.x, size.y));
            if (size.x < ThisDevice().Canvas().x * 0.95f) // otherwise a mask
                _buttons.push_back(spot);
        }
        if (IsIcon(node) && node.Visible() && alpha > 0)
            _icons.push_back({spot.name, node, ToWorld(node, node.Area())});
        for (const Ref<Node>& child : node.Children())
            Visit(*child, spot.name, alpha, scrolls || node.clip);
    }

    static bool IsButton(const Node& node) { return bool(node.Get<UIButtonClickScaleEffect>()); }

    static bool IsIcon(const Node& node)
    {
        Vec2 size = node.Area().Size();
        return !node.sprite.empty() && node.slices == Edges{} && size.x < 260 && size.y < 260;
    }

    // What can be touched of a button may be larger than its picture.
    static Rect ReachOf(const Node& button)
    {
        Rect reach = ToWorld(button, button.Area());
        for (const Ref<Node>& child : button.Children())
            if (Rect more = ToWorld(*child, child->Area()); child->blocks)
                reach = {{std::min(reach.min.x, more.min.x), std::min(reach.min.y, more.min.y)},
                         {std::max(reach.max.x, more.max.x), std::max(reach.max.y, more.max.y)}};
        return reach;
    }

    static bool IsOnScreen(const Rect& area)
    {
        const Device& phone = ThisDevice();
        Rect screen{phone.ToWorld({phone.safeArea.left, phone.pixels.y - phone.safeArea.bottom}),
                    phone.ToWorld({phone.pixels.x - phone.safeArea.right, phone.safeArea.top})};
        return screen.Contains(area.min) && screen.Contains(area.max);
    }

    // Where the letters are, in the node. A text that shrinks may do so to 80 %, or take more lines.
    Rect AreaOfText(const Spot& spot)
    {
        Node& node = *spot.node;
        const Rect area = node.Area();
        const Vec2 room = area.Size();
        const Font font = node.font;
        auto fits = [&](Vec2 size) {
            return (room.x <= 0 || size.x <= room.x + 1) && (room.y <= 0 || size.y <= room.y * 1.1f + 1);
        };
        Vec2 size = node.TextSize(font.shrinks || !font.wraps ? 0 : room.x);
        if (font.shrinks)
            for (bool wraps : {false, font.wraps})
                for (float part = 1; part > 0.79f && !fits(size); part -= 0.05f)
                {
                    node.font.size = font.size * part;
                    size = node.TextSize(wraps ? room.x : 0);
                }
        if (!fits(size) || LongestWord(node) > room.x + 1)
            Blame(spot, Format("takes {0} x {1} where there are {2} x {3}", size.x, size.y, room.x, room.y));
        node.font = font;

        Vec2 align = font.align, free = room - size;
        if (node.ToWorld({1, 0}).x < node.ToWorld({}).x)
            align.x = 1 - align.x;
        Vec2 corner = area.min + Vec2{free.x * align.x, free.y * align.y};
        return {corner, corner + size};
    }

    // Its width: it is broken where it is wider than the node.
    static float LongestWord(Node& node)
    {
        if (node.Area().Size().x <= 0)
            return 0;
        const std::string text = node.text;
        std::ranges::replace(node.text, ' ', '\n');
        float width = node.TextSize().x;
        node.text = text;
        return width;
    }

    std::string _where;
    std::vector<Spot> _texts, _buttons, _icons;
    std::set<std::string> _blamed;
};

using PropConfig::PropType;

struct Screen
{
    const char* name;
    void (*open)(ScreenPlayer& player);
};

const Screen Screens[] = {
    {"game", [](ScreenPlayer& player) { player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard); }},
    {"hammer", [](ScreenPlayer&) { App::Event->DispatchEvent(EventDefines::OnHammerModeChange, true); }},
    {"stage clear",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic);
         App::UI->OpenAsync<StageResultView>({.score = 1234});
     }},
    {"hint for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hint}); }},
    {"undo for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Undo}); }},
    {"hammer for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hammer}); }},
    {"shuffle for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Shuffle}); }},
    {"free coins", [](ScreenPlayer&) { App::UI->OpenAsync<FreeCoinsView>(); }},
    {"relive", [](ScreenPlayer&) { App::UI->OpenAsync<ReliveView>(); }},
};

class FitTest : public testing::TestWithParam<const char*>
{
};

TEST_P(FitTest, AllScreensLookWellInEachLanguageAndOnEachScreen)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    App::Localization->ChangeLanguage(GetParam());
    App::UI->CloseAll();
    Critic critic;
    for (const Screen& screen : Screens)
    {
        screen.open(player);
        player.Wait(0.5f);
        for (Vec2 pixels : {Vec2{1080, 2340}, {1080, 1920}, {1536, 2048}})
        {
            ThisDevice().pixels = pixels;
            player.Wait(0.05f);
            critic.Look(Format("{0} on {1} x {2}", screen.name, pixels.x, pixels.y));
        }
        ThisDevice().pixels = {1080, 2340};
        player.Wait(0.05f);
    }
}

INSTANTIATE_TEST_SUITE_P(Languages, FitTest,
                         testing::Values("en", "ar", "de-DE", "es-ES", "fr-FR", "hi", "ja", "ko", "pt-BR",
                                         "ru", "zh-TW", "zh-HK"),
                         [](const auto& language) {
                             std::string name = language.param;
                             std::erase(name, '-');
                             return name;
                         });

} // namespace
} // namespace game
