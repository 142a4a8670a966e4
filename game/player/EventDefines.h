#pragma once

#include "framework/events/EventKit.h"
#include "game/player/GameTypes.h"
#include "game/player/PropConfig.h"
#include "game/rules/Cell.h"

namespace game
{
class Tile;
}

// The game's events. "Board position" means a point in the coordinates of the node that contains the tiles.
namespace game::EventDefines
{

// ---- The running game
inline constexpr Event<bool> OnStageStart{"OnStageStart"};    // starts the stage; true: from its saved board
inline constexpr Event<int> OnStageChange{"OnStageChange"};   // the number of the stage that has started
inline constexpr Event<int> OnScoreChange{"OnScoreChange"};   // the total score
inline constexpr Event<int, Vec2> OnScoreShow{"OnScoreShow"}; // points, board position
// Praise for a move: tier 1 to 3, and the board position.
inline constexpr Event<int, Vec2> OnNewCongratulation{"OnNewCongratulation"};
// The top score to beat, or the record that this game has just set.
inline constexpr Event<EModeScoreType, int> OnTopScoreChange{"OnTopScoreChange"};
inline constexpr Event<> OnGuideStepAction{"OnGuideStepAction"}; // the tutorial's next step, or its end
// True while the player holds a result screen down to see the board behind it.
inline constexpr Event<bool> OnAfterActionReview{"OnAfterActionReview"};

// ---- The menu
inline constexpr Event<EMainBarMode> OnChangeMainBarMode{"OnChangeMainBarMode"}; // the tab that is open now
inline constexpr Event<int> OnBackgroundImageChange{"OnBackgroundImageChange"};  // 1: in games, 2: in menus
inline constexpr Event<> OnJourneyLevelsChange{"OnJourneyLevelsChange"};         // other levels were selected

// ---- Props and coins
inline constexpr Event<> OnHintChange{"OnHintChange"};
inline constexpr Event<> OnUndoChange{"OnUndoChange"}; // also when the undo history has changed
inline constexpr Event<> OnHammerChange{"OnHammerChange"};
inline constexpr Event<> OnShuffleChange{"OnShuffleChange"};
inline constexpr Event<PropConfig::PropType> OnUnlockTipsShow{"OnUnlockTipsShow"}; // tap on a locked prop
inline constexpr Event<int> OnCoinChange{"OnCoinChange"};                          // the new balance
inline constexpr Event<int> OnCoinFlyChange{"OnCoinFlyChange"}; // coins still flying to the coin bar
// A prop of a Journey gift has reached its place: type and count. Sent at the end of the fly animation.
inline constexpr Event<PropConfig::PropType, int> OnJourneyRewardArrive{"OnJourneyRewardArrive"};
inline constexpr Event<> OnRemoteConfigFetched{"OnRemoteConfigFetched"};

// ---- Board modes
inline constexpr Event<bool, bool> OnSelectMaskChange{"OnSelectMaskChange"}; // isShown, isResult (game lost)
inline constexpr Event<bool> OnMultiSelectTipShow{"OnMultiSelectTipShow"};
inline constexpr Event<bool> OnHammerModeChange{"OnHammerModeChange"};
inline constexpr Event<bool> OnHammerCancelInteractableChange{"OnHammerCancelInteractableChange"};
inline constexpr Event<bool> OnHintStageChange{"OnHintStageChange"};
// Index and count of the hints being shown, as in 2 of 5.
inline constexpr Event<int, int> OnHintStageCountChange{"OnHintStageCountChange"};
inline constexpr Event<PropConfig::PropType> OnPropClickGuideShow{"OnPropClickGuideShow"};
inline constexpr Event<> OnPropClickGuideClose{"OnPropClickGuideClose"};

// ---- Tiles
// A new board was built, maybe with another size.
inline constexpr Event<> OnLoadGridBackground{"OnLoadGridBackground"};
// A matched pair flies together: total seconds, and the seconds of the pull-back at the start.
inline constexpr Event<Ref<Tile>, Ref<Tile>, float, float> OnTileConnected{"OnTileConnected"};
inline constexpr Event<Vec2, Vec2> OnTileDestroy{"OnTileDestroy"}; // world positions of the removed pair
inline constexpr Event<Vec2, TileDirection> OnTileDirectionAnimation{"OnTileDirectionAnimation"};
// The tiles that the hammer destroys, and the stacks that only lose hidden tiles.
inline constexpr Event<std::vector<Ref<Tile>>, std::vector<Ref<Tile>>> OnTileHammerDestroy{
    "OnTileHammerDestroy"};

} // namespace game::EventDefines
