#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

// Begins a game of Classic, also from the result of the one before.
class ModeSelectView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ModeSelectView.prefab"};

private:
    void OnEnter() override;
    void OnExit() override;
    void NameGameThatEnds();
    void StartGame(ENumGameMode mode);

    bool _isStartingGame = false;
};

} // namespace game
