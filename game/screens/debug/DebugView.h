#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// What a developer can do to the game, behind a code. It looks like the SDK's panel, as the next two do.
class DebugView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/DebugView.prefab"};

private:
    void OnEnter() override;
    void TryCode(); // at the end of typing

    Ref<Node> _mask = Child("obj_pwd_mask");
};

// The game's remote configuration, each value as its JSON text.
class RemoteConfigDebugView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/RemoteConfigDebugView.prefab"};

private:
    void OnEnter() override;
};

// What the game has reported since it started; it grows while one looks on.
class StatisticsDebugView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/StatisticsDebugView.prefab"};

private:
    void OnEnter() override;
    void Refresh();
};

} // namespace game
