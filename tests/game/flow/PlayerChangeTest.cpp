/*
 * Checks what happens when the signed-in player changes while the game runs: each ID keeps its own
 * coins, hints, scores, level and sound switches, a running game is left, and steps still pending
 * do not reach the next player. The tests prepare a state as one player, set another ID, usually
 * through SignIn, and compare what the data, the logic and the UI then show. Restart leads back to
 * the first player, which is how they check that this player's data survived.
 */
#include "BoardPlayer.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/PlayerData.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/play/GameSceneView.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"

namespace game
{
namespace
{

// Signs in as another player, who has completed the tutorial.
void SignIn(Player& player, const std::string& id)
{
    // Written before the ID changes, so that the flag is already there when the new player takes
    // over. Without it the tutorial would start, as the last test of this file shows.
    Preferences::Set(id + "_Guide_Completed", 1);
    App::LocalStorage->SetPlayerID(id);
    player.Wait(0.5f);
}

// The values that must differ from player to player, held together so that a whole profile can be
// written with Apply and compared with Current in one step.
struct SavedState
{
    int coins, hints, topScore, level;
    bool hasSounds, hasMusic, hasVibration;

    // Defaulting this operator also declares ==, which EXPECT_EQ needs, and a field added later is
    // compared without further code.
    auto operator<=>(const SavedState&) const = default;

    static SavedState Current()
    {
        PlayerData& data = PlayerData::Instance();
        // The values must follow the order of the fields: neighbours share a type, so swapping two
        // of them would still compile. The two mute switches are inverted, as the fields say what
        // is on.
        return {data.CoinData.Coin(),
                data.HintProp.Count(),
                data.GetModeTopData(ENumGameMode::Easy)->allTimeTopScore,
                JourneyLogic::CurrentStage(),
                !App::Audio->UIMute.Get(),
                !App::Audio->BGMMute.Get(),
                VibrationManager::IsVibrationOn()};
    }

    void Apply() const
    {
        PlayerData& data = PlayerData::Instance();
        data.CoinData.SetCoin(coins);
        // Add takes a difference, not a target. With 3 hints owned, a target of 8 adds 5 and a
        // target of 1 adds -2.
        data.HintProp.Add(hints - data.HintProp.Count(), "", "", "");
        data.GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(topScore);
        JourneyLogic::SaveCurrentStage(level);
        AudioManager::SetSoundMute(!hasSounds);
        AudioManager::SetBgmMute(!hasMusic);
        VibrationManager::SetVibration(hasVibration);
    }
};

TEST(PlayerChangeTest, EachPlayerHasTheirOwnData)
{
    // The first player and ann differ in every field, so any value that leaks from one to the
    // other is noticed. The third state is what a new player starts with.
    const SavedState first{700, 8, 300, 5, false, true, false}, ofAnn{50, 1, 90, 2, true, false, true},
        fresh{400, 3, 0, 1, true, true, true};
    GamePlayer player;
    player.Wait(0.5f);
    first.Apply();
    App::UI->OpenAsync<SettingsView>({});
    App::SetData("visits", 3);
    player.Wait(0.5f);

    // Used as a path as it stands, this ID would climb out of its folder. It must also lead to the
    // same data again at the second sign-in below.
    SignIn(player, "../../ann");
    EXPECT_EQ(App::GetData<int>("visits"), 0);
    EXPECT_EQ(SavedState::Current(), fresh);
    EXPECT_FALSE(App::UI->GetUI<SettingsView>()) << "it shows the settings of the last player";
    EXPECT_EQ(player.Read("obj_coin/txt_coin"), "400");
    ofAnn.Apply();
    SignIn(player, "bob");
    EXPECT_EQ(SavedState::Current(), fresh);
    SignIn(player, "../../ann");
    EXPECT_EQ(SavedState::Current(), ofAnn);
    EXPECT_EQ(player.Read("obj_coin/txt_coin"), "50");
    EXPECT_TRUE(Files::Exists(ThisDevice().dataFolder + "/EasyModeTopData.json"));

    // No ID is set after the restart, so the first player is back and must find the values applied
    // before all the sign-ins.
    player.Restart();
    player.Wait(0.5f);
    EXPECT_EQ(SavedState::Current(), first);
}

TEST(PlayerChangeTest, RunningGameIsSavedForItsPlayer)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.Play(player.GoodMove());
    // Kept as text, which outlives the restart and can be compared with the restored board.
    const std::string board = ToJson(player.TheBoard().Save());
    const int score = GameLogic::Instance().InGameData->Score;

    SignIn(player, "ann");
    EXPECT_FALSE(GameLogic::Instance().InGameData);
    EXPECT_FALSE(App::UI->GetUI<GameSceneView>());
    EXPECT_FALSE(GameLogic::Instance().HasSavedGame(ENumGameStyle::Classic));
    EXPECT_EQ(PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->allTimeTopScore, 0);

    player.Restart();
    player.WaitForBoard();
    EXPECT_EQ(ToJson(player.TheBoard().Save()), board);
    EXPECT_EQ(GameLogic::Instance().InGameData->Score, score);
}

// Pending steps of the previous player must not continue: after the tutorial, after a lost game, before the
// next one, while a board is dealt, or while a game fades out.
TEST(PlayerChangeTest, PendingStepsOfThePreviousPlayerStop)
{
    // Each case pairs what the player knows at the start with steps that break off halfway, so
    // that SignIn arrives while something is still to come.
    const std::pair<GamePlayer::Knows, std::function<void(BoardPlayer&)>> cases[]{
        {GamePlayer::Knows::Nothing,
         [](BoardPlayer& player) {
             player.WaitForBoard();
             GuideLogic::Instance().CompleteGuide();
         }},
        {GamePlayer::Knows::HowToPlay,
         [](BoardPlayer& player) {
             player.WaitForBoard();
             GameLogic::Instance().ProcessCareerOver();
         }},
        {GamePlayer::Knows::HowToPlay,
         [](BoardPlayer& player) {
             player.WaitForBoard();
             GameLogic::Instance().ProcessCareerOver();
             // Leaves time for the lost game to offer a new one. Nothing waits after the last tap,
             // so the next game is still pending at sign-in.
             player.Wait(4);
             player.Tap("btn_new_game");
             player.Wait(0.5f);
             player.Tap("btn_green_bg");
         }},
        {GamePlayer::Knows::HowToPlay, [](BoardPlayer& player) { player.Wait(0.1f); }},
        {GamePlayer::Knows::Nothing,
         [](BoardPlayer& player) {
             player.WaitForBoard();
             player.Tap("btn_skip");
             player.Wait(0.1f);
         }},
        {GamePlayer::Knows::HowToPlay,
         [](BoardPlayer& player) {
             player.WaitForBoard();
             player.Tap("btn_setting");
             player.Wait(0.5f);
             player.Tap("btn_out");
             player.Wait(0.1f);
         }},
    };
    for (const auto& [knows, begin] : cases)
    {
        BoardPlayer player(knows);
        begin(player);
        SignIn(player, "ann");
        // Gives a leftover step time to run. Being in the main bar with neither a running nor a
        // saved game shows that none did.
        player.Wait(5);
        EXPECT_FALSE(GameLogic::Instance().InGameData);
        EXPECT_TRUE(player.Sees("MainBarView"));
        EXPECT_FALSE(GameLogic::Instance().HasSavedGame(ENumGameStyle::Classic));
        // Stopping the old steps must not block the new player, who can still start a game.
        player.Begin();
        player.WaitForBoard();
    }
}

TEST(PlayerChangeTest, ANewPlayerGetsTheTutorial)
{
    GamePlayer player;
    player.Wait(0.5f);
    // Sets the ID alone, without the flag that SignIn writes, so the tutorial is still due.
    App::LocalStorage->SetPlayerID("ann");
    player.Wait(1);
    EXPECT_TRUE(GuideLogic::Instance().IsGuideActive());
    EXPECT_TRUE(player.Sees("obj_guide_top"));
}

} // namespace
} // namespace game
