#include "game/Components.h"

#include "engine/assets/Register.h"
#include "framework/Components.h"
#include "game/board/GuideHandController.h"
#include "game/board/HintTimingController.h"
#include "game/board/Tile.h"
#include "game/board/TileDragController.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/Root.h"
#include "game/screens/AdButton.h"
#include "game/screens/BoardEffects.h"
#include "game/screens/BoardMasks.h"
#include "game/screens/CareerView.h"
#include "game/screens/ClassicTopScoreView.h"
#include "game/screens/ClassicView.h"
#include "game/screens/CoinBarView.h"
#include "game/screens/FreeCoinsView.h"
#include "game/screens/GameBuyItemView.h"
#include "game/screens/GameSceneView.h"
#include "game/screens/GameSceneViewUIAnimation.h"
#include "game/screens/GuideTips.h"
#include "game/screens/JourneyRewardCoinFlyView.h"
#include "game/screens/JourneySettingView.h"
#include "game/screens/JourneyView.h"
#include "game/screens/Localize.h"
#include "game/screens/MainBarView.h"
#include "game/screens/MainBarViewUIAnimation.h"
#include "game/screens/ModeSelectView.h"
#include "game/screens/NoticePopView.h"
#include "game/screens/PopupAnimation.h"
#include "game/screens/PropBar.h"
#include "game/screens/PropSlot.h"
#include "game/screens/ReliveView.h"
#include "game/screens/SettingsView.h"
#include "game/screens/StageResultView.h"
#include "game/screens/StatisticsView.h"

void game::RegisterGame()
{
    RegisterFramework();
    Register<Root>();
    Register<GameManager, TileManager, TileDragController, TileEliminationHandler, TileHighlightController,
             HintTimingController, GuideHandController, Tile>();
    Register<CareerArchievementView, CareerResultView, ClassicTopScoreView, FreeCoinsView, GameBuyItemView,
             GameSceneView, JourneySettingView, MainBarView, ModeSelectView, NoticePopView, ReliveView,
             SettingsView, StageResultView, StatisticsView>();
    Register<ClassicView, JourneyView, MainBarViewUIAnimation>();
    Register<BoardEffects, BoardMasks, CoinBarView, GameSceneViewUIAnimation, GuideTips, Localize, PropBar,
             PropSlot>();
    Register<AdButton, JourneyRewardCoinFlyView, PopupAnimation>();
}
