#include "game/Components.h"

#include "engine/assets/Register.h"
#include "framework/Components.h"
#include "game/board/GuideHandController.h"
#include "game/board/Tile.h"
#include "game/flow/Root.h"
#include "game/screens/BoardEffects.h"
#include "game/screens/CoinBarView.h"
#include "game/screens/GameSceneView.h"
#include "game/screens/GameSceneViewUIAnimation.h"
#include "game/screens/InitLoadingView.h"

void game::RegisterGame()
{
    RegisterFramework();
    Register<Root>();
    Register<GuideHandController, Tile>();
    Register<GameSceneView, InitLoadingView>();
    Register<BoardEffects, CoinBarView, GameSceneViewUIAnimation>();
}
