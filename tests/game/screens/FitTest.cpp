#include "ScreenPlayer.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIButtonClickScaleEffect.h"
#include "framework/ui/UIKit.h"
#include "game/flow/EventDefines.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/screens/CareerView.h"
#include "game/screens/ClassicTopScoreView.h"
#include "game/screens/FreeCoinsView.h"
#include "game/screens/GameBuyItemView.h"
#include "game/screens/JourneySettingView.h"
#include "game/screens/LocalizationUtil.h"
#include "game/screens/MainBarView.h"
#include "game/screens/ModeSelectView.h"
#include "game/screens/NoticePopView.h"
#include "game/screens/ReliveView.h"
#include "game/screens/SettingsView.h"
#include "game/screens/StageResultView.h"
#include "game/screens/StatisticsView.h"
#include <algorithm>
#include <set>

namespace game
{
namespace
{

// Something on the screen that nothing else may lie on.
struct Spot
{
    enum Kind { Text, Button, Icon } kind;
    std::string name;
    Ref<Node> node;
    Rect area;
    Ref<Node> plate; // it lies on, and which hides what is below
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

// Looks for what a player would call ugly or can't reach: texts that don't fit, or that touch one another, a
// button or a picture; buttons that are too small for a finger; and whatever of these is not all on the screen.
class Critic
{
public:
    void Look(const std::string& where)
    {
        _where = where;
        _spots.clear();
        Visit(App::UI->GetTopUI()->node, {});
        for (size_t upper = 0; upper < _spots.size(); ++upper)
            for (size_t lower = 0; lower < upper; ++lower)
                if (Clash(_spots[lower], _spots[upper]))
                    Blame(_spots[upper], "lies on " + _spots[lower].name);
    }

private:
    void Blame(const Spot& spot, const std::string& fault)
    {
        if (_blamed.insert(spot.name + fault).second) // once for all screens
            ADD_FAILURE() << _where << ": " << spot.name << " " << fault << "  \"" << spot.node->text << '"';
    }

    static bool Clash(const Spot& lower, const Spot& upper)
    {
        return (lower.kind == Spot::Text || upper.kind == Spot::Text) && Overlap(lower.area, upper.area) &&
               !IsBelow(lower.node, upper.node) && !IsBelow(upper.node, lower.node) &&
               (!upper.plate || IsBelow(lower.node, upper.plate));
    }

    struct Above
    {
        std::string path;
        Ref<Node> plate;
        float alpha = 1;
        bool scrolls = false;
    };

    void Visit(Node& node, Above above)
    {
        above.path += "/" + node.name;
        above.alpha *= node.alpha;
        above.scrolls |= node.clip.has_value();
        if (!node.sprite.empty() && node.slices != Edges{})
            above.plate = node;

        Spot spot{Spot::Icon, above.path, node, ToWorld(node, node.Area()), above.plate};
        const bool isSeen = node.Visible() && above.alpha > 0;
        if (isSeen && IsIcon(node))
            _spots.push_back(spot);
        if (isSeen && IsButton(node))
            JudgeButton(spot);
        if (!node.text.empty())
        {
            spot.kind = Spot::Text;
            spot.area = ToWorld(node, AreaOfText(spot)); // what is hidden now has to fit, too
            if (isSeen)
                _spots.push_back(spot);
            if (isSeen && SticksOut(spot))
                Blame(spot, "sticks out of " + node.Parent()->name);
        }
        if (isSeen && !above.scrolls && (spot.kind == Spot::Text || IsButton(node)) && !IsOnScreen(spot.area))
            Blame(spot, "is not all on the screen");
        for (const Ref<Node>& child : node.Children())
            Visit(*child, above);
    }

    // A column or row can be too full.
    static bool SticksOut(const Spot& text)
    {
        Ref<Node> line = text.node->Parent();
        Rect room = ToWorld(*line, line->Area());
        return line->layout.kind != Layout::Free && text.node->placed &&
               (text.area.min.y < room.min.y - 1 || text.area.max.y > room.max.y + 1 ||
                text.area.min.x < room.min.x - 1 || text.area.max.x > room.max.x + 1);
    }

    void JudgeButton(Spot spot)
    {
        spot.kind = Spot::Button;
        spot.area = ReachOf(*spot.node);
        Vec2 size = spot.area.Size();
        if (size.x < 119 || size.y < 119)
            Blame(spot, Format("is a button of only {0} x {1}", size.x, size.y));
        if (size.x < ThisDevice().Canvas().x * 0.95f) // otherwise a mask
            _spots.push_back(spot);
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
        Vec2 slack{1, 1};
        return screen.Contains(area.min + slack) && screen.Contains(area.max - slack);
    }

    // Where the letters are, in the node. A text that shrinks may do so to 80 %, or take more lines.
    Rect AreaOfText(const Spot& spot)
    {
        Node& node = *spot.node;
        const Rect area = node.Area();
        const bool isOnRim = node.slices != Edges{}; // it has a plate of its own
        const Vec2 room = area.Size() - Vec2{isOnRim ? 60.f : 0, 0};
        const Font font = node.font;
        auto fits = [&](Vec2 size) {
            return (room.x <= 0 || size.x <= room.x + 1) && (room.y <= 0 || size.y <= room.y * 1.1f + 1);
        };
        Vec2 size = node.TextSize(font.shrinks || !font.wraps ? 0 : room.x);
        if (font.shrinks && !isOnRim)
            for (bool wraps : {false, font.wraps})
                for (float part = 1; part > 0.79f && !fits(size); part -= 0.05f)
                {
                    node.font.size = font.size * part;
                    size = node.TextSize(wraps ? room.x : 0);
                }
        if (!fits(size) || LongestWord(node) > room.x + 1)
            Blame(spot, Format("takes {0} x {1} where there are {2} x {3}", size.x, size.y, room.x, room.y));
        node.font = font;

        Vec2 align = font.align, free = area.Size() - size;
        const bool isMirrored = node.ToWorld({1, 0}).x < node.ToWorld({}).x;
        if (isMirrored)
            align.x = 1 - align.x;
        if (align.x != 0.5f && isMirrored != App::Localization->CurrentIsRTLLanguage())
            Blame(spot, "begins on the wrong side");
        Vec2 corner = area.min + Vec2{free.x * align.x, free.y * align.y};
        Vec2 air{0, font.size * 0.12f}; // above and below the letters
        return {corner + air, corner + size - air};
    }

    // Its width: it is broken where it is wider than the node. Chinese and Japanese may be broken anywhere.
    static float LongestWord(Node& node)
    {
        if (node.Area().Size().x <= 0 ||
            node.text.find_first_of("\xE3\xE4\xE5\xE6\xE7\xE8\xE9") != std::string::npos)
            return 0;
        const std::string text = node.text;
        std::ranges::replace(node.text, ' ', '\n');
        float width = node.TextSize().x;
        node.text = text;
        return width;
    }

    std::string _where;
    std::vector<Spot> _spots; // from the back to the front
    std::set<std::string> _blamed;
};

using PropConfig::PropType;

// Of what it says at one time or another.
void SayLongest(const char* label, const std::vector<const char*>& keys)
{
    Ref<Node> text = Scene::Root().Child(label);
    text->text = "";
    for (const char* key : keys)
        if (std::string words = LocalizationUtil::Translate(key); words.size() > text->text.size())
            text->text = words;
}

struct Screen
{
    const char* name;
    void (*open)(ScreenPlayer& player);
};

const Screen Screens[] = {
    {"game", [](ScreenPlayer& player) { player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard); }},
    {"locked prop", [](ScreenPlayer&) { App::Event->DispatchEvent(EventDefines::OnUnlockTipsShow, 0); }},
    {"praise",
     [](ScreenPlayer&) {
         SayLongest("obj_congratulation",
                    {"k_praise_1", "k_praise_2", "k_praise_3", "k_praise_4", "k_praise_5", "k_praise_6"});
     }},
    {"hammer", [](ScreenPlayer&) { App::Event->DispatchEvent(EventDefines::OnHammerModeChange, true); }},
    {"hint for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hint}); }},
    {"undo for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Undo}); }},
    {"hammer for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hammer}); }},
    {"shuffle for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Shuffle}); }},
    {"free coins", [](ScreenPlayer&) { App::UI->OpenAsync<FreeCoinsView>(); }},
    {"relive", [](ScreenPlayer&) { App::UI->OpenAsync<ReliveView>(); }},
    {"pause", [](ScreenPlayer&) { App::UI->OpenAsync<JourneySettingView>(); }},
    {"score to beat",
     [](ScreenPlayer&) {
         App::UI->OpenAsync<ClassicTopScoreView>({.type = EModeScoreType::Weekly, .score = 98765});
     }},
    {"result",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard);
         App::UI->OpenAsync<CareerResultView>();
     }},
    {"record",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard);
         GameLogic::Instance().AddScore(98765);
         App::UI->OpenAsync<CareerArchievementView>();
     }},
    {"game after a record",
     [](ScreenPlayer& player) { player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard); }},
    {"stage clear",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic);
         App::UI->OpenAsync<StageResultView>({.score = 1234});
     }},
    {"tutorial",
     [](ScreenPlayer& player) {
         GuideLogic::Instance().ForceStartGuide(ENumGameStyle::Classic);
         player.Wait(1);
         SayLongest("txt_guide_1", {"k_guide_beside_tip", "k_guide_apart_tip", "k_guide_drag_tip",
                                    "k_guide_push_tip", "k_guide_last_tip"});
         SayLongest("txt_guide_2", {"k_guide_beside_desc", "k_guide_apart_desc", "k_guide_drag_desc",
                                    "k_guide_push_desc", "k_guide_last_desc"});
         Scene::Root().Child("txt_guide_1")->size.x = Scene::Root().Child("txt_guide_2")->size.x = 940;
     }},
    {"menu",
     [](ScreenPlayer&) {
         App::UI->CloseAll();
         App::UI->OpenAsync<MainBarView>();
     }},
    {"journey", [](ScreenPlayer& player) { player.Tap("btn_journey"); }},
    {"modes", [](ScreenPlayer&) { App::UI->OpenAsync<ModeSelectView>(); }},
    {"best scores", [](ScreenPlayer&) { App::UI->OpenAsync<StatisticsView>(); }},
    {"settings", [](ScreenPlayer&) { App::UI->OpenAsync<SettingsView>(); }},
    {"notice",
     [](ScreenPlayer&) {
         App::UI->OpenAsync<NoticePopView>(
             {.text = LocalizationUtil::Translate("k_mode_hard_unlock_condition", 10)});
     }},
};

struct Phone
{
    const char* name;
    Vec2 pixels;
    Edges safeArea; // less than the screen
};

const Phone Phones[] = {{"a phone with a notch", {1179, 2556}, {.bottom = 102, .top = 177}},
                        {"a short phone", {720, 1280}, {}},
                        {"a tablet", {1536, 2048}, {.bottom = 40, .top = 40}},
                        {"a phone that lies", {2340, 1080}, {.left = 100, .bottom = 60}}};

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
        for (const Phone& phone : Phones)
        {
            ThisDevice().pixels = phone.pixels;
            ThisDevice().safeArea = phone.safeArea;
            player.Wait(0.05f);
            critic.Look(Format("{0} on {1}", screen.name, phone.name));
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
