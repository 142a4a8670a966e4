#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The game's debug panel, protected by a code. Like the next two, it uses the layout of the SDK's panel.
class DebugView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/DebugView.prefab"};

private:
    void OnEnter() override;
    void TryCode(); // when the input is submitted

    Ref<Node> _mask = Child("obj_pwd_mask");
};

// Debug view of the game's remote config, as JSON texts.
class RemoteConfigDebugView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/RemoteConfigDebugView.prefab"};

private:
    void OnEnter() override;
};

// Debug view of the latest analytics events; updates live.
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
