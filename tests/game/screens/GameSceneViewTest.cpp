/*
 * Plays the game screen on a simulated device and checks what a player sees and touches there.
 * Most tests begin a game with a ScreenPlayer, then dispatch events or call GameLogic, let time
 * pass with Wait, and read labels, alpha, bounds or the node that takes a press. The waits are
 * part of the expectations, as they place a check before, during or after an animation. Device,
 * clock, events and game logic are reached through global access.
 */
#include "game/screens/play/GameSceneView.h"
#include "BoardPlayer.h"
#include "ScreenPlayer.h"
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/rules/BoardText.h"

namespace game
{
namespace
{

using namespace EventDefines;
using PropConfig::PropType;

// Edges that merely touch don't count: ranges 0 to 10 and 10 to 20 fail at 10 < 10, so
// neighbouring parts may share a border.
bool Overlap(const Rect& a, const Rect& b)
{
    return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

TEST(GameSceneViewTest, FitsPhonesAndTablets)
{
    struct Shape
    {
        Vec2 pixels;
        float notch;
    };
    for (Shape shape : {Shape{{1080, 2340}, 0},
                        {{1179, 2556}, 177},
                        {{1080, 1920}, 60},
                        {{1536, 2048}, 40},
                        {{1080, 2640}, 120}})
    {
        SCOPED_TRACE(testing::Message() << shape.pixels.x << " x " << shape.pixels.y);
        ScreenPlayer player;
        ThisDevice().pixels = shape.pixels;
        ThisDevice().safeArea.top = shape.notch;
        player.Begin(ENumGameStyle::Classic);

        // World coordinates start in the middle of the canvas with y growing upwards, while pixels
        // count down from the top. Half the canvas negated is thus the bottom left corner, and the
        // pixel at the right edge, as far down as the notch reaches, is the top right one. With a
        // notch of 177, the topmost 177 rows are out of bounds.
        Vec2 corner = ThisDevice().CanvasSize() / 2;
        Rect screen{corner * -1, ThisDevice().ToWorld({shape.pixels.x, shape.notch})};
        const char* parts[]{"btn_setting",  "obj_coin", "txt_stage",   "txt_score", "txt_mode",
                            "img_board_bg", "obj_hint", "obj_shuffle", "obj_hammer"};
        for (const char* part : parts)
        {
            Rect place = player.BoundsOf(part);
            EXPECT_TRUE(screen.Contains(place.min) && screen.Contains(place.max)) << part;
            for (const char* other : parts)
                EXPECT_FALSE(other != part && Overlap(place, player.BoundsOf(other)))
                    << part << " on " << other;
        }
    }
}

TEST(GameSceneViewTest, TopBarIsAsWideAsTheContents)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    const Ref<Node> bar = Scene::Root().Child("GameSceneView/root/obj_top");
    // 1950 works as a mark: that case is compared with 75 % of the parent's width, measured after
    // the banner is reserved, instead of with the number itself. The other widths must hold as
    // they stand, with and without a banner.
    const struct
    {
        Vec2 pixels;
        float width;
    } cases[]{{{1080, 2340}, 1080},
              {{1080, 1920}, 1080},
              {{1536, 2048}, 1200},
              {{2048, 1536}, 1950},
              {{2340, 1080}, 1080}};
    for (const auto& [pixels, width] : cases)
        for (float banner : {0.f, 300.f})
        {
            ThisDevice().pixels = pixels;
            player.Wait(0.1f);
            App::UI->ReserveBottom(banner);
            player.Wait(0.1f);
            const float screen = bar->Parent()->Area().Size().x;
            EXPECT_NEAR(bar->Area().Size().x, width == 1950 ? screen * 0.75f : width, 0.1f)
                << pixels.x << " " << banner;
        }
}

TEST(GameSceneViewTest, ShowsStageScoreAndMode)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard);
    App::Event->DispatchEvent(OnStageChange, 7);
    App::Event->DispatchEvent(OnScoreChange, 126);
    EXPECT_EQ(player.Read("txt_stage"), "Stage 7");
    EXPECT_EQ(player.Read("txt_score"), "126");
    EXPECT_EQ(player.Read("txt_mode"), "Hard");
    EXPECT_FALSE(player.Sees("obj_undo"));

    player.Begin(ENumGameStyle::Journey);
    App::Event->DispatchEvent(OnStageChange, 7);
    EXPECT_EQ(player.Read("txt_stage"), "Level 7");
    EXPECT_FALSE(player.Sees("obj_shuffle"));
}

// The new number flies to the label, which was hidden for that.
TEST(GameSceneViewTest, OldStageNumberDoesntComeBack)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    GameLogic::Instance().DebugProcessStageComplete();
    const Ref<Node> label = Scene::Root().Child("txt_stage");
    bool wasHidden = false;
    for (int i = 0; i < 400; ++i)
    {
        player.Wait(0.01f);
        wasHidden |= label->alpha == 0;
        // Until the label is first hidden, its text doesn't matter. From then on it must be
        // invisible or read "Stage 2". Steps of 0.01 s catch an old number that flashes only
        // briefly.
        EXPECT_TRUE(!wasHidden || label->alpha == 0 || label->text == "Stage 2") << label->text;
    }
    // Without this, a label that was never hidden would let the loop pass untested.
    EXPECT_TRUE(wasHidden);
}

TEST(GameSceneViewTest, RecordIsCelebratedOnce)
{
    ScreenPlayer player;
    for (int best : {0, 100}) // the first game ever, and the next one
    {
        player.Begin(ENumGameStyle::Classic);
        EXPECT_EQ(player.Read("txt_score_type"), "Best ever");
        EXPECT_EQ(player.Read("txt_top_score"), ToText(best));
        Ref<Node> glow = Scene::Root().Child("obj_fx_Inside_glow");
        // Reaching the record isn't beating it, so the first score starts no effect. The second,
        // 20 points above, makes the glow appear, and the third must not repeat it. In the second
        // game these are 100, 120 and 200, as the first one ended with 100.
        for (int score : {best, best + 20, best + 100})
        {
            GameLogic& logic = GameLogic::Instance();
            // AddScore takes a difference, so the current score is subtracted to land on the
            // wanted one: from 120 to 200 it adds 80.
            logic.AddScore(score - logic.InGameData->Score);
            EXPECT_EQ(player.Read("txt_top_score"), ToText(score));
            player.Wait(1);
            EXPECT_EQ(glow->alpha > 0, score == best + 20);
            player.Wait(3);
            EXPECT_EQ(player.Sees("img_record"), score > best) << "for the rest of the game";
        }
    }
}

// Points that appear at the top row must not cover the score above the board.
TEST(GameSceneViewTest, FloatingScoreStaysOnTheBoard)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    const float edge = player.BoundsOf("img_board_bg").max.y;
    for (int row : {0, 1, 7})
    {
        App::Event->DispatchEvent(OnScoreShow, 12, GameManager::Instance->Tiles().GridToUIPosition({2, row}));
        for (int frame = 0; frame < 40; ++frame)
        {
            // Half the text height above the node's origin is the top of the letters. It is
            // checked in all 40 frames, so the way of the label counts and not just its end.
            for (const Ref<Node>& label : Scene::Root().FindAll("txt_float_score"))
                if (label->Shown())
                    EXPECT_LE(label->ToWorld({0, label->TextSize().y / 2}).y, edge) << "from row " << row;
            player.Wait(0.02f);
        }
    }
}

// A tap on the other tile of the pair does nothing if it is frozen, and shifts the board if it is an arrow.
TEST(GameSceneViewTest, TapWhereTheHintShowsRemovesThePair)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    GameManager& game = *GameManager::Instance;
    // Dots are empty cells and a slash ends a row. The frozen tile, marked with !, comes second in
    // one board and first in the next, so a hand that simply points at the first tile of a pair
    // would fail. In the third board, a tap on the arrow a> would shift tiles, but both b must
    // stay in place.
    for (auto [before, after] : {std::pair{"a a! / b b", ". . / b b"},
                                 {"a! a . . / . . b b", ". . . . / . . b b"},
                                 {"a b b . / a> . . .", ". b b . / . . . ."}})
    {
        ShowBoard(MakeBoard(before));
        game.ShowHint(true);
        player.Wait(0.9f);
        // The press goes to where the hand is drawn, not to a tile the test knows, so a misplaced
        // hand leaves the pair on the board.
        const Vec2 hand = Scene::Root().Child("obj_hand")->WorldPosition();
        Scene::Press(hand);
        Scene::Release(hand);
        EXPECT_EQ(TextOf(game.board), after);
        player.Wait(1);
    }
}

// Walks through three days. The 300 points of day one are the best ever on day two, until 10
// points there become the best of that day. The game is left and continued on day three, which has
// no record yet, so 300 is back; ten more points make 20 and the label changes again.
TEST(GameSceneViewTest, YesterdaysRecordIsNotTheOneOfToday)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    auto expectBest = [&](const std::string& period, const std::string& score) {
        EXPECT_EQ(player.Read("txt_score_type"), period);
        EXPECT_EQ(player.Read("txt_top_score"), score);
    };
    auto beginNextDay = [] { Clock::SetUnixMs(Clock::UnixMs() + 24 * 3'600'000); };
    PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(300);
    beginNextDay();
    player.Begin(ENumGameStyle::Classic);
    expectBest("Best ever", "300");
    GameLogic& logic = GameLogic::Instance();
    logic.AddScore(10);
    expectBest("Best today", "10");

    logic.EndGame(EEndPath::OnlyExit);
    beginNextDay();
    logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Continue, EStartPath::Continue);
    player.Wait(3);
    expectBest("Best ever", "300");
    logic.AddScore(10);
    expectBest("Best today", "20");
}

TEST(GameSceneViewTest, NewGameShowsTheScoreToBeat)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    StatisticsManager::UpdateBPlay();
    // Without a record there is nothing to beat. The round with 1386 comes last, as the checks
    // after the loop need its view.
    for (int best : {0, 1386})
    {
        PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(best);
        GameLogic::Instance().EndGame(EEndPath::Fail);
        GameLogic::Instance().CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
        player.Wait(0.7f); // while the board is dealt
        ASSERT_EQ(player.Sees("ClassicTopScoreView"), best > 0);
    }
    EXPECT_EQ(player.Read("text_score"), "1,386");
    EXPECT_NE(player.Touches("obj_tiles_container"), "ClassicTopScoreView"); // it doesn't block touches
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ClassicTopScoreView"));
}

TEST(GameSceneViewTest, ExpiredGameIsRejected)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    // Kept from before the view is closed, to pass the used entry again and to prove that the
    // refused attempt didn't replace the running game.
    auto running = GameLogic::Instance().InGameData;
    App::UI->Close<GameSceneView>();
    player.Wait(0.5f);
    App::UI->OpenAsync<GameSceneView>({.entry = running}); // an entry that was used already
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("GameSceneView"));
    EXPECT_EQ(GameLogic::Instance().InGameData, running);
    EXPECT_EQ(player.Errors(),
              std::vector<std::string>{"GameSceneView entry rejected: entry context is missing or expired."});
}

// Starts a second game while the first one's screen is still opening.
TEST(GameSceneViewTest, LastOfSeveralStartsCounts)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    GameLogic& logic = GameLogic::Instance();
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal})
    {
        // No time passes between the two rounds, so the second game starts before the view of the
        // first has opened.
        logic.EndGame(EEndPath::Success);
        logic.CreateGame(ENumGameStyle::Classic, mode, EStartPath::Play);
    }
    player.Wait(1);
    player.Errors(); // the first screen logs that its game has ended
    ASSERT_TRUE(player.Sees("GameSceneView"));
    EXPECT_EQ(logic.InGameData->Mode, ENumGameMode::Normal);
}

// In each mode, only the buttons that continue or cancel it take touches.
TEST(GameSceneViewTest, MasksBlockAllOtherButtons)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    // One way to cover the screen, with show switching it on and off. Hammer mode leaves the
    // hammer button within reach and covers the hint, while the guide for the hint does the
    // opposite.
    struct Mode
    {
        std::function<void(bool)> show;
        std::string hint, hammer; // nodes that take a press at these buttons
    };
    auto tell = [](const auto& event, auto... args) { App::Event->DispatchEvent(event, args...); };
    const Mode modes[]{
        {[&](bool on) { tell(OnSelectMaskChange, on, false); }, "btn_mask", "btn_mask"},
        {[&](bool on) { tell(OnHammerModeChange, on); }, "btn_hammer_mask", "obj_hammer"},
        {[&](bool on) { tell(OnHintStageChange, on); }, "btn_hint_stop", "btn_hint_stop"},
        {[&](bool on) { on ? tell(OnPropClickGuideShow, PropType::Hint) : tell(OnPropClickGuideClose); },
         "obj_hint", "obj_prop_click_guide_mask"},
    };
    for (const Mode& mode : modes)
    {
        mode.show(true);
        player.Wait(0.6f);
        EXPECT_EQ(player.Touches("obj_hint"), mode.hint);
        EXPECT_EQ(player.Touches("obj_hammer"), mode.hammer);
        mode.show(false);
        player.Wait(0.2f);
        EXPECT_EQ(player.Touches("obj_hint"), "obj_hint");
        EXPECT_EQ(player.Touches("obj_hammer"), "obj_hammer");
    }
}

TEST(GameSceneViewTest, TipsReplaceTheLabelsAboveTheBoard)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    // The three events carry a single flag, so one loop serves them. Alpha is compared exactly, so
    // a fade has to end within 0.2 s.
    for (const auto& mode : {OnHammerModeChange, OnHintStageChange, OnMultiSelectTipShow})
        for (bool isOn : {true, false})
        {
            App::Event->DispatchEvent(mode, isOn);
            player.Wait(0.2f);
            for (const char* label : {"txt_stage", "obj_glow", "txt_mode"})
                EXPECT_EQ(Scene::Root().Child(label)->alpha, isOn ? 0 : 1) << label;
        }
}

TEST(GameSceneViewTest, GuidedHammerCannotBeCanceled)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    RemoteConfigManager::Instance().journey.hammer_unlock = 1;
    GameManager::Instance->EnterPropClickGuideStage(PropType::Hammer);
    player.Tap("obj_hammer");
    player.Wait(0.6f);
    EXPECT_TRUE(player.Sees("obj_hand"));
    player.Tap("obj_hammer"); // would cancel the hammer otherwise
    player.Wait(0.2f);
    EXPECT_TRUE(player.Sees("obj_hammer_mask"));
}

TEST(GameSceneViewTest, EffectsRemoveTheirNodes)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    // Counted first, since the screen has visible nodes of its own. More nodes after 0.1 s prove
    // that the effects ran, and the old number after three more seconds that nothing of them is
    // left.
    size_t before = Scene::VisibleNodes().size();
    App::Event->DispatchEvent(OnScoreShow, 12, Vec2{0, 100});
    App::Event->DispatchEvent(OnNewCongratulation, 1, Vec2{500, 700});
    App::Event->DispatchEvent(OnTileDestroy, Vec2{-80, -300}, Vec2{80, -300});
    App::Event->DispatchEvent(OnTileDirectionAnimation, Vec2{-300, 500}, TileDirection::Up);
    player.Wait(0.1f);
    EXPECT_GT(Scene::VisibleNodes().size(), before);

    Ref<Node> praise = Scene::Root().Child("obj_congratulation");
    // The canvas is centred on 0, so half its width is the right edge, which the end of the text
    // must not reach.
    EXPECT_LT(praise->position.x + praise->TextSize().x / 2, ThisDevice().CanvasSize().x / 2)
        << "it is fully visible, though the pair was at the edge";
    player.Wait(3);
    EXPECT_EQ(Scene::VisibleNodes().size(), before);
}

} // namespace
} // namespace game
