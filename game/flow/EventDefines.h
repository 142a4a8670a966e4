#pragma once

#include "framework/events/EventKit.h"
#include "game/board/rules/Cell.h"
#include "game/flow/GameTypes.h"
#include "game/flow/player/PropConfig.h"

namespace game
{
class Tile;
}

// The game's events, for the screens. Places on the board are points of the tiles' container.
namespace game::EventDefines
{

// ---- The running game
inline constexpr Event<bool> OnStageStart{"OnStageStart"};  // begin the stage, from the saved board or afresh
inline constexpr Event<int> OnStageChange{"OnStageChange"}; // a stage has begun
inline constexpr Event<int> OnScoreChange{"OnScoreChange"}; // the total
inline constexpr Event<int, Vec2> OnScoreShow{"OnScoreShow"}; // points, and where they come from
inline constexpr Event<int, Vec2> OnNewCongratulation{"OnNewCongratulation"}; // tier 1 to 3, and where
inline constexpr Event<EModeScoreType, int> OnTopScoreChange{
    "OnTopScoreChange"};                                         // the best to beat, or just set
inline constexpr Event<> OnGuideStepAction{"OnGuideStepAction"}; // another step of the tutorial, or its end
inline constexpr Event<bool> OnAfterActionReview{"OnAfterActionReview"}; // the board is looked at once more

// ---- Outside of it
inline constexpr Event<EMainBarMode> OnChangeMainBarMode{"OnChangeMainBarMode"}; // another tab is open
inline constexpr Event<int> OnBackgroundImageChange{"OnBackgroundImageChange"}; // 1 the pond, 2 the wide view

// ---- Props and coins
inline constexpr Event<> OnHintChange{"OnHintChange"};
inline constexpr Event<> OnUndoChange{"OnUndoChange"}; // also when there is something else to undo
inline constexpr Event<> OnHammerChange{"OnHammerChange"};
inline constexpr Event<> OnShuffleChange{"OnShuffleChange"};
inline constexpr Event<PropConfig::PropType> OnUnlockTipsShow{"OnUnlockTipsShow"}; // a locked one was pressed
inline constexpr Event<int> OnCoinChange{"OnCoinChange"};                          // the balance
inline constexpr Event<int> OnCoinFlyChange{"OnCoinFlyChange"};                    // coins on their way to it
inline constexpr Event<PropConfig::PropType, int> OnJourneyRewardArrive{
    "OnJourneyRewardArrive"}; // so many from a gift are where they belong
inline constexpr Event<> OnRemoteConfigFetched{"OnRemoteConfigFetched"};

// ---- Modes of the board
inline constexpr Event<bool, bool> OnSelectMaskChange{"OnSelectMaskChange"}; // shown; for the end of a game
inline constexpr Event<bool> OnMultiSelectTipShow{"OnMultiSelectTipShow"};
inline constexpr Event<bool> OnHammerModeChange{"OnHammerModeChange"};
inline constexpr Event<bool> OnHammerCancelInteractableChange{"OnHammerCancelInteractableChange"};
inline constexpr Event<bool> OnHintStageChange{"OnHintStageChange"};
inline constexpr Event<int, int> OnHintStageCountChange{"OnHintStageCountChange"}; // 2 of 5
inline constexpr Event<PropConfig::PropType> OnPropClickGuideShow{"OnPropClickGuideShow"};
inline constexpr Event<> OnPropClickGuideClose{"OnPropClickGuideClose"};

// ---- What happens to tiles
inline constexpr Event<> OnLoadGridBackground{"OnLoadGridBackground"}; // the board has another shape
// They fly together: for so many seconds in all, of which the first part is spent on drawing back.
inline constexpr Event<Ref<Tile>, Ref<Tile>, float, float> OnTileConnected{"OnTileConnected"};
inline constexpr Event<Vec2, Vec2> OnTileDestroy{"OnTileDestroy"}; // where a pair has gone
inline constexpr Event<Vec2, TileDirection> OnTileDirectionAnimation{"OnTileDirectionAnimation"};
// Those that will go, and those that only get lower.
inline constexpr Event<std::vector<Ref<Tile>>, std::vector<Ref<Tile>>> OnTileHammerDestroy{
    "OnTileHammerDestroy"};

} // namespace game::EventDefines
