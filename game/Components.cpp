/*
 * Registers the component classes of the framework, the UI kit, the debug tools and the game. It
 * is a single function that goes through fixed lists and keeps no state of its own. A new
 * component class needs its header included here and its name in one of the lists; without the
 * second the code still compiles, but templates can't create the class.
 */
#include "game/Components.h"

#include "engine/templates/Template.h"
#include "framework/Components.h"
#include "game/board/GuideHandController.h"
#include "game/board/HintTimingController.h"
#include "game/board/Tile.h"
#include "game/board/TileDragController.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/Root.h"
#include "game/screens/coins/AdButton.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/coins/JourneyRewardCoinFlyView.h"
#include "game/screens/common/ContentColumn.h"
#include "game/screens/common/InitLoadingView.h"
#include "game/screens/common/LoadingView.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/common/PopupAnimation.h"
#include "game/screens/common/Tip.h"
#include "game/screens/common/UIScreenshotBackground.h"
#include "game/screens/debug/DebugView.h"
#include "game/screens/journey/GiftBoxAniView.h"
#include "game/screens/journey/JourneyHardView.h"
#include "game/screens/journey/JourneyItemUnlockView.h"
#include "game/screens/journey/JourneyLeaf.h"
#include "game/screens/journey/JourneyRewardProgressView.h"
#include "game/screens/journey/JourneyRewardView.h"
#include "game/screens/journey/JourneyUnlockView.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/NewObsUnlockView.h"
#include "game/screens/journey/RewardItemView.h"
#include "game/screens/journey/WellDoneView.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/screens/menu/ClassicView.h"
#include "game/screens/menu/JourneyView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/MainBarViewUIAnimation.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/menu/NotificationRequestView.h"
#include "game/screens/menu/RatingView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/menu/StatisticsView.h"
#include "game/screens/play/BoardEffects.h"
#include "game/screens/play/BoardMasks.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/ClassicTopScoreView.h"
#include "game/screens/play/GameSceneView.h"
#include "game/screens/play/GameSceneViewUIAnimation.h"
#include "game/screens/play/GuideTips.h"
#include "game/screens/play/HoldToSeeBoard.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/screens/play/PropBar.h"
#include "game/screens/play/PropSlot.h"
#include "game/screens/play/ReliveView.h"
#include "game/screens/play/StageResultView.h"
#include "sdk/debug/Components.h"
#include "sdk/uikit/Components.h"

// Has to run before the first template that names one of these classes is created.
void game::RegisterGame()
{
    // Classes of these three libraries belong in their own functions, not in the lists below.
    RegisterFramework();
    sdk::RegisterUIKit();
    sdk::RegisterDebugTools();
    Register<Root>();
    // GameManager fetches TileManager, TileDragController, TileEliminationHandler and
    // TileHighlightController from its own node, so a node with a GameManager needs these four as
    // well.
    Register<GameManager, TileManager, TileDragController, TileEliminationHandler, TileHighlightController,
             HintTimingController, GuideHandController, Tile>();
    // CareerArchievementView and CareerResultView have no include of the same name, so look for
    // them by class and not by file.
    Register<CareerArchievementView, CareerResultView, ClassicTopScoreView, FreeCoinsView, GameBuyItemView,
             GameSceneView, InitLoadingView, JourneySettingView, LoadingView, MainBarView, ModeSelectView,
             NoticePopView, NotificationRequestView, RatingView, ReliveView, SettingsView, StageResultView,
             StatisticsView>();
    // GameManager opens JourneyItemUnlockView by its type, once the tiles are dealt.
    Register<JourneyHardView, JourneyItemUnlockView, JourneyRewardView, JourneyUnlockView, LoseMoneyView,
             NewObsUnlockView, WellDoneView, WinMoneyView>();
    // MainBarViewUIAnimation is a class apart from MainBarView, so both need an entry. The same
    // goes for GameSceneView and GameSceneViewUIAnimation.
    Register<ClassicView, JourneyLeaf, JourneyRewardProgressView, JourneyView, MainBarViewUIAnimation>();
    Register<GiftBoxAniView, RewardItemView, UIPositionJsonPlayer>();
    Register<BoardEffects, BoardMasks, CoinBarView, GameSceneViewUIAnimation, GuideTips, HoldToSeeBoard,
             PropBar, PropSlot>();
    // These stand under no condition, so they are registered wherever RegisterGame runs.
    Register<DebugView, RemoteConfigDebugView, StatisticsDebugView>();
    Register<AdButton, ContentColumn, JourneyRewardCoinFlyView, PopupAnimation, Tip,
             UIScreenshotBackground>();
}
