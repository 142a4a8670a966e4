#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// Popup that starts a Classic game in one of its modes; opened from the menu and from the result of a game.
class ModeSelectView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ModeSelectView.prefab"};

private:
    void OnEnter() override;
    void OnExit() override;
    void ShowReplacedGame();
    void StartGame(ENumGameMode mode);

    bool _isStartingGame = false;
};

} // namespace game
