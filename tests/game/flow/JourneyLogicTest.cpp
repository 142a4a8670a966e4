/*
 * Follows a player through the journey levels: which level comes next, what wins and gifts pay,
 * and what is still known after the program was killed. JourneyPlayer first leaves the classic
 * game, then stores a level with SaveCurrentStage and enters it through CreateJourneyGame, in that
 * order, because the new game takes its level from storage. Many tests then jump to the end of a
 * level by calling GameLogic and restart, so that the outcome has to come from saved data. A
 * stored win or loss shows its result screen again before play goes on.
 */
#include "game/flow/JourneyLogic.h"

#include "BoardPlayer.h"
#include "ContentServer.h"
#include "FakeAdsSdk.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/host/Picture.h"
#include "framework/App.h"
#include "framework/events/EventKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/rules/BoardText.h"

namespace game
{
namespace
{

int Coins()
{
    return PlayerData::Instance().CoinData.Coin();
}

class JourneyPlayer : public BoardPlayer
{
public:
    // The classic game is ended first so that a journey can begin, and the unlock popup is marked
    // as shown so that it does not get in the way of the tests.
    JourneyPlayer()
    {
        WaitForBoard();
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        JourneyLogic::ForceSaveJourneyUnlockShow();
    }

    // Hides the Play of BoardPlayer, which makes a move. Tests that want a move have to write
    // player.BoardPlayer::Play.
    void Play(int level)
    {
        JourneyLogic::SaveCurrentStage(level);
        PlayOn();
    }
    // Continues with whatever is stored, as for a returning player: a level, a board or an unseen
    // result.
    void PlayOn()
    {
        GameLogic::Instance().CreateJourneyGame();
        Wait(5); // until the tiles are dealt and the popups are open
    }

    // Restarts the program, as after a kill.
    void Restart()
    {
        GamePlayer::Restart();
        Wait(0.5f);
    }

    int Level() const { return GameLogic::Instance().InGameData->Stage; }
};

TEST(JourneyLogicTest, OnlyAWinLeadsToTheNextLevel)
{
    struct Case
    {
        const char* end;
        void (*reach)(GameLogic& logic);
        const char* button; // on the result screen, which opens again
        int level;          // next level
    };
    for (const Case& test :
         {Case{"left", [](GameLogic& logic) { logic.EndGame(EEndPath::Exit); }, nullptr, 3},
          Case{"begun anew", [](GameLogic& logic) { logic.RetryStage(true); }, nullptr, 3},
          Case{"won", [](GameLogic& logic) { logic.ProcessStageClear(); }, "WinMoneyView/card/btn_Continue",
               4}})
    {
        SCOPED_TRACE(test.end);
        JourneyPlayer player;
        player.Play(3);
        // One finished move gives the level some progress before it ends.
        player.BoardPlayer::Play(player.GoodMove());
        player.FinishMove();
        test.reach(GameLogic::Instance());
        player.Restart();
        player.PlayOn();
        // This holds for the win, too: its result belongs to level 3, and level 4 begins only
        // after the button was tapped.
        EXPECT_EQ(player.Level(), 3);
        if (test.button)
            player.Tap(test.button);
        player.WaitForBoard();
        EXPECT_EQ(player.Level(), test.level);
    }
}

// A win is paid exactly once, even if the program is killed before the next level.
TEST(JourneyLogicTest, AWinIsPaidOnce)
{
    // The kill comes right after the win, during the celebration or, at 6 seconds, with the reward
    // screen already open.
    for (float killedAfter : {0.f, 1.f, 4.f, 6.f})
    {
        SCOPED_TRACE(killedAfter);
        JourneyPlayer player;
        player.Play(3);
        const int before = Coins();
        GameLogic::Instance().ProcessStageClear();
        player.Wait(killedAfter);
        // Runs in the 6 second case alone. The two clicks go straight to the button without a wait
        // between them, and the second must not pay again.
        for (int tap = 0; killedAfter > 5 && tap < 2; ++tap)
            Scene::Root().Child("WinMoneyView/card/btn_Continue")->clicked({});
        player.Wait(0.1f);
        player.Restart();
        player.PlayOn();
        // After an early kill the reward screen opens again and waits for its button. In the last
        // case it was already confirmed.
        if (killedAfter < 5)
            player.Tap("WinMoneyView/card/btn_Continue");
        player.WaitForBoard();
        EXPECT_EQ(player.Level(), 4);
        EXPECT_EQ(Coins(), before + 25);
        EXPECT_EQ(JourneyModel::RewardCoinFlyAmount(), 0); // the animation of the coins is over
    }
}

TEST(JourneyLogicTest, TapAsALevelIsClearedDoesNotSkipItsCelebration)
{
    JourneyPlayer player;
    player.Play(3);
    GameLogic::Instance().ProcessStageClear();
    player.Wait(0.1f);
    for (bool isSkipped : {false, true})
    {
        Scene::Press({});
        Scene::Release({});
        player.Wait(0.5f);
        EXPECT_EQ(player.Sees("WinMoneyView"), isSkipped);
    }
}

TEST(JourneyLogicTest, WonLevelFadesSoftlyIntoItsReward)
{
    JourneyPlayer player;
    player.Play(3);
    // Indexes into a screenshot that is 27 pixels wide: 23 * 27 + 13 is row 23, column 13, the
    // middle of the row.
    constexpr size_t Corner = 0, Flower = 23 * 27 + 13; // pixels
    // Shifting by 8 bits and masking leaves the green byte of the pixel as the measure of
    // brightness.
    auto greenAt = [](size_t pixel) { return int(TakeScreenshot(27, 58).pixels[pixel] >> 8 & 0xFF); };
    const int before = greenAt(Corner);
    GameLogic::Instance().ProcessStageClear();
    for (int frame = 0, last = before; frame < 20; ++frame)
    {
        player.Wait(0.02f);
        const int now = greenAt(Corner);
        // Limits the darkening per frame: from 200 at the start, a drop of 50 or more between two
        // frames fails. Getting brighter gives a negative difference and passes.
        EXPECT_LT(last - now, before / 4) << frame;
        last = now;
    }
    player.Tap("WellDoneView/btn_Continue");
    // Watches 30 frames of 0.02 seconds, the 0.6 seconds in which one screen replaces the other.
    // The corner must stay dark and the flower bright throughout.
    for (int frame = 0; frame < 30; ++frame)
    {
        EXPECT_LT(greenAt(Corner), before / 2) << "the board flashes up in frame " << frame;
        EXPECT_GT(greenAt(Flower), 150) << "the flower is gone before the card appears, in frame " << frame;
        player.Wait(0.02f);
    }
}

TEST(JourneyLogicTest, AdClosedEarlyStillLeadsToTheNextLevel)
{
    JourneyPlayer player;
    auto ads = FakeAdsSdk::Install();
    player.Play(3);
    const int before = Coins();
    GameLogic::Instance().ProcessStageClear();
    player.Wait(6);
    player.Tap("WinMoneyView/card/btn_AdGet");
    player.Wait(1);
    // The ad ends without a reward, so the plain 25 coins are paid and the next level starts.
    ads->CloseAd(false);
    player.Wait(5);
    EXPECT_EQ(player.Level(), 4);
    EXPECT_EQ(Coins(), before + 25);
    ads->Reward(); // reported late
    // The late reward lifts the total to the amount with an ad. It must not be added on top of the
    // 25 coins already paid.
    EXPECT_EQ(Coins(), before + CoinLogic::CalculateLevelReward(ENumGameMode::Easy, true));
}

TEST(JourneyLogicTest, NoAdStartsAfterTheRewardWasPaid)
{
    JourneyPlayer player;
    auto ads = FakeAdsSdk::Install();
    player.Play(3);
    GameLogic::Instance().ProcessStageClear();
    player.Wait(6);
    // Both clicks arrive without a wait between them. The first one settles the reward, so the
    // second must not start an ad.
    for (const char* button : {"btn_Continue", "btn_AdGet"})
        Scene::Root().Child("WinMoneyView/card")->Child(button)->clicked({});
    player.Wait(2);
    EXPECT_TRUE(ads->scenes.empty());
    EXPECT_EQ(player.Level(), 4);
}

// There are gifts after the levels 3, 6 and 10.
TEST(JourneyLogicTest, EachGiftIsGivenOnce)
{
    struct Case
    {
        int given, level; // last level with a claimed gift; current level
        int hints, undos; // props in the gifts not claimed yet
    };
    // With 5 given, level 7 leaves just the gift after level 6, one hint. With 0 given, the one
    // after level 3 comes on top with two undos, and in level 4 it is the only one due. With 6
    // given, level 8 has nothing to claim.
    for (const Case& test : {Case{5, 7, 1, 0}, {0, 7, 1, 2}, {0, 4, 0, 2}, {6, 8, 0, 0}})
    {
        SCOPED_TRACE(testing::Message() << "given up to " << test.given << ", in level " << test.level);
        JourneyPlayer player;
        const PlayerData& all = PlayerData::Instance();
        const int hints = all.HintProp.Count(), undos = all.UndoProp.Count();
        JourneyLogic::SaveCurrentStage(test.level);
        JourneyModel::SetHasGetRewardLevel(test.given);
        // The gifts are handed out on the journey page, so the app is sent there after both
        // numbers are stored.
        App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
        player.Wait(6);
        // Without a due gift there is no claim button to tap.
        if (test.hints + test.undos)
            player.Tap("btn_claim");
        player.Wait(6);
        EXPECT_EQ(all.HintProp.Count(), hints + test.hints);
        EXPECT_EQ(all.UndoProp.Count(), undos + test.undos);
    }
}

TEST(JourneyLogicTest, GiftsThatFailToLoadAreGivenLater)
{
    JourneyPlayer player;
    JourneyLogic::SaveCurrentStage(7);
    const int given = JourneyModel::HasGetRewardLevel();
    TemporaryFolder folder;
    // A file with the same path in an added folder takes the place of the real gift list, and it
    // holds no gifts.
    Files::Write(folder.path + "/Assets/QNGame/Bundles/Configs/Levels/journeyrewarddata.json", "{}");
    Assets::AddFolder(folder.path);
    // The restart makes the app read the gift list again, now from the added folder.
    player.Restart();
    player.Tap("btn_journey");
    player.Wait(5);
    EXPECT_TRUE(player.Sees("JourneyView"));
    // The stored level must not advance, because the gifts up to it would then count as claimed
    // and be lost.
    EXPECT_EQ(JourneyModel::HasGetRewardLevel(), given);
}

// Leaves two different tiles on the board, so that no move is possible.
void Lose()
{
    ShowBoard(MakeBoard("a b"));
    // The end is reported by hand, since no move was played that could bring it about.
    GameLogic::Instance().ProcessCareerOver();
}

TEST(JourneyLogicTest, LostLevelIsRestoredWithItsBoard)
{
    JourneyPlayer player;
    player.Play(3);
    Lose();
    player.Wait(0.1f); // before its popup opens
    player.Restart();
    player.PlayOn();
    // The loss itself is counted as a replay and saved, before any button is pressed.
    EXPECT_EQ(GameLogic::Instance().InGameData->ReplayCount, 1);
    // The lost board with its two tiles is restored behind the popup.
    EXPECT_EQ(player.TheBoard().Pieces().size(), 2);
    player.Tap("LoseMoneyView/card/btn_UseHammerCount");
    player.WaitForBoard();
    EXPECT_EQ(player.Level(), 3);
    EXPECT_GT(player.TheBoard().Pieces().size(), 2);
    // Trying again from the popup adds nothing, because the loss was already counted.
    EXPECT_EQ(GameLogic::Instance().InGameData->ReplayCount, 1);

    GameLogic::Instance().RetryStage(true); // as from the pause menu
    player.WaitForBoard();
    EXPECT_EQ(GameLogic::Instance().InGameData->ReplayCount, 2);
    // The count belongs to one level, so storing another level sets it back to 0.
    JourneyLogic::SaveCurrentStage(4);
    EXPECT_EQ(JourneyLogic::CurrentLevelReplayCount(), 0);
}

TEST(JourneyLogicTest, LossIsDroppedWithAnOutdatedBoard)
{
    JourneyPlayer player;
    player.Play(3);
    Lose();
    GameLogic::Instance().EndGame(EEndPath::Success);
    // Saves the game again with another version of the levels, so that its board no longer fits.
    // The stored loss is still there until the next start compares the versions.
    InGameData saved = *InGameData::RestoreData(JourneyLogic::Instance().Keys()->game);
    saved.ConfigVersion = "older levels";
    saved.SaveData(JourneyLogic::Instance().Keys()->game);
    EXPECT_TRUE(JourneyLogic::Instance().HasResult());
    player.PlayOn();
    EXPECT_FALSE(JourneyLogic::Instance().HasResult());
    // A fresh game runs at once, with no result screen of the dropped loss before it.
    EXPECT_TRUE(GameLogic::Instance().IsGameActive);
}

TEST(JourneyLogicTest, NewLevelsAreUsedFromTheNextLevelOn)
{
    JourneyPlayer player;
    ContentServer server;
    server.Publish("90000000", {"pond", "reed"});
    player.Play(1);
    // One move puts the level in progress before the new version arrives.
    player.BoardPlayer::Play(player.GoodMove());
    const size_t tiles = player.TheBoard().Pieces().size();

    RemoteConfigManager::Instance().level = RemoteLevelConfig{.prefix = server.Url(), .cfg_ver = "90000000"};
    App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
    player.Wait(1);
    EXPECT_EQ(JourneyLevelCatalogLogic::CurrentConfigVersion(), "90000000");
    // The new version is already the current one, but the running board keeps its tiles.
    EXPECT_EQ(player.TheBoard().Pieces().size(), tiles);
    // Plays good moves until FinishMove returns false, which here means that the level is cleared.
    while (player.FinishMove())
        player.BoardPlayer::Play(player.GoodMove());
    player.Wait(3);

    player.Tap("WellDoneView/btn_Continue");
    player.Wait(3);
    player.Tap("WinMoneyView/card/btn_Continue");
    player.WaitForBoard();
    EXPECT_EQ(player.Level(), 2);
    // The published level has just two tiles, which tells it from the built-in one.
    EXPECT_EQ(player.TheBoard().Pieces().size(), 2) << "not the new level";
}

TEST(JourneyLogicTest, UnlocksAfterClassicStagesAndIsAnnouncedOnce)
{
    BoardPlayer player;
    // Two cleared classic stages are needed: after the first the journey is still closed, after
    // the second it opens.
    RemoteConfigManager::Instance().journey.validation = 2;
    player.ClearStage();
    EXPECT_FALSE(JourneyLogic::IsJourneyAvailable());
    player.ClearStage();
    player.Wait(1);
    EXPECT_TRUE(JourneyLogic::IsJourneyAvailable());
    player.Tap("JourneyUnlockView/card/btn_close");
    player.Wait(1);
    player.ClearStage();
    player.Wait(1);
    EXPECT_FALSE(player.Sees("JourneyUnlockView"));
    RemoteConfigManager::Instance().journey.validation = 100; // once unlocked, it stays unlocked
    EXPECT_TRUE(JourneyLogic::IsJourneyAvailable());
    // The switch outranks the unlock: turned off, it closes the journey even for players who
    // already had it.
    RemoteConfigManager::Instance().journey.enable = false;
    EXPECT_FALSE(JourneyLogic::IsJourneyAvailable());
}

TEST(JourneyLogicTest, UnlockIsNotAnnouncedOnceItIsPlayed)
{
    // A plain BoardPlayer is used because JourneyPlayer would mark the unlock as shown, which is
    // the very thing to be checked.
    BoardPlayer player;
    player.WaitForBoard();
    GameLogic::Instance().EndGame(EEndPath::Exit);
    // With 0 stages needed the journey is open at once. Playing it has to count as knowing it.
    RemoteConfigManager::Instance().journey = {.enable = true, .validation = 0};
    GameLogic::Instance().CreateJourneyGame();
    player.WaitForBoard();
    EXPECT_FALSE(JourneyLogic::CheckShowUnlock());
}

TEST(JourneyLogicTest, LateRemoteConfigDoesNotRestartTheCoinAnimation)
{
    JourneyPlayer player;
    JourneyModel::SetHasGetRewardLevel(3);
    // Leaves 125 coins to be counted up on the page.
    JourneyModel::AddRewardCoinFlyAmount(125);
    App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
    int last = 0;
    // Watches 240 frames, 4 seconds at 60 frames a second. The config arrives one second in, while
    // the number may still be rising.
    for (int frame = 0; frame < 240; ++frame)
    {
        player.Wait(1 / 60.f);
        if (frame == 60)
            App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
        const int shown = std::atoi(player.Read("txt_coin").c_str());
        // The number may pause but not fall, as it would if the animation began again.
        EXPECT_GE(shown, last);
        last = shown;
    }
    EXPECT_EQ(last, Coins());
}

TEST(JourneyLogicTest, PageShowsTheNextLevelsOrTheLastOnes)
{
    JourneyPlayer player;
    player.Wait(1);
    const int all = JourneyLevelCatalogLogic::CurrentLevelCount();
    using enum JourneyLogic::ShowState;
    const struct
    {
        // Four levels are shown. If there were 100, stage 96 would show 96 to 99, and stage 99
        // would show 97 to 100, so that the page does not run past the end. Stage 120 lies beyond
        // the last level and shows 120 to 123 in the normal state again.
        int stage, first;
        JourneyLogic::ShowState state;
    } cases[]{{1, 1, Normal},
              {50, 50, Normal},
              {all - 4, all - 4, Normal},
              {all - 1, all - 3, Last3Level},
              {all, all - 3, Last3Level},
              {all + 20, all + 20, Normal}};
    for (const auto& test : cases)
    {
        JourneyLogic::SaveCurrentStage(test.stage);
        EXPECT_EQ(JourneyLogic::GetShowState(), test.state) << test.stage;
        EXPECT_EQ(JourneyLogic::GetStageRange(4).first, test.first);
        EXPECT_EQ(JourneyLogic::GetStageRange(4).last, test.first + 3);
    }
}

TEST(JourneyLogicTest, EachTileTypeIsExplainedOnce)
{
    JourneyPlayer player;
    // Of this damaged list only the 3 survives: the duplicate, the letter, the 0 and the 9 are
    // dropped.
    App::LocalStorage->SetData("Journey_Gameplay_Unlock_Types", "3,x,3,0,9");
    player.Play(89); // a level with all kinds of tiles
    // Each start of the level explains one more type. It is stored while the popup is still open,
    // so the list is already longer before the button is tapped.
    for (const char* known : {"3,2", "3,2,4", "3,2,4,5", "3,2,4,5,6"})
    {
        EXPECT_EQ(App::LocalStorage->GetData("Journey_Gameplay_Unlock_Types", ""), known);
        player.Tap("NewObsUnlockView/card/btn_Continue");
        player.Wait(1);
        GameLogic::Instance().RetryStage(true);
        player.WaitForBoard();
        player.Wait(1);
    }
    // At the fifth start there is no type left to explain.
    EXPECT_FALSE(player.Sees("NewObsUnlockView"));
}

} // namespace
} // namespace game
