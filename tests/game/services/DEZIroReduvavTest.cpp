/*
 * Checks when an interstitial may appear: after enough cleared stages, and not too soon after the
 * last advertisement. Each case starts a new game, replaces the show callback by one that only
 * counts, plays an earlier advertisement if the case wants one, moves the clock on and asks for an
 * interstitial.
 */
#include "game/services/DEZIroReduvav.h"

#include "GamePlayer.h"
#include "engine/core/Clock.h"
#include "game/flow/player/RemoteConfigManager.h"
#include "game/services/StatisticsManager.h"

namespace game
{
namespace
{

TEST(DEZIroReduvavTest, BetweenGamesAdvertisementsKeepTheirDistance)
{
    struct Case
    {
        int clearedStages, gap;
        enum { None, BetweenGames, ForAReward } last;
        bool isWatched;
        int secondsAgo;
        bool isShown;
    };
    // The rows lie on both sides of each limit: 6 and 7 stages for a validation of 7, 119 and 120
    // s for a gap of 120. A gap of 0 lifts the distance but not the need for stages.
    for (const Case& now : {Case{6, 120, Case::None, true, 0, false},
                            {7, 120, Case::None, true, 0, true},
                            {7, 120, Case::BetweenGames, true, 119, false},
                            {7, 120, Case::BetweenGames, true, 120, true},
                            {7, 120, Case::ForAReward, true, 119, false},
                            {7, 120, Case::ForAReward, true, 120, true},
                            {7, 120, Case::ForAReward, false, 1, true}, // it was not watched
                            {7, 0, Case::BetweenGames, true, 0, true},
                            {6, 0, Case::None, true, 0, false}})
    {
        SCOPED_TRACE(testing::Message() << now.clearedStages << " stages, " << now.gap << " s, last "
                                        << now.last << " " << now.secondsAgo << " s ago");
        GamePlayer player;
        DEZIroReduvav& ads = DEZIroReduvav::Instance();
        int shown = 0;
        ads.show = [&](std::string) {
            ++shown;
            Later<bool> watched;
            // The answer is given before the callback returns, so no frame has to pass.
            watched(now.isWatched);
            return watched;
        };
        RemoteConfigManager::Instance().iads = {.validation = 7, .imp_gap_s = now.gap};
        for (int i = 0; i < now.clearedStages; ++i)
            StatisticsManager::UpdateBPlay();
        if (now.last == Case::BetweenGames)
            ads.ShowInterstitialAd("level_start");
        if (now.last == Case::ForAReward)
            ads.ShowRewardedAd("revive");
        Clock::SetUnixMs(Clock::UnixMs() + now.secondsAgo * 1000);

        // Forgets the earlier advertisement, so that only the next request is counted.
        shown = 0;
        ads.ShowInterstitialAd("level_start");
        EXPECT_EQ(shown, now.isShown);
        // The callback refers to variables of this round and must not stay behind in the shared
        // instance.
        ads.show = {};
    }
}

} // namespace
} // namespace game
