#pragma once

#include "framework/ui/BaseLogic.h"
#include "framework/ui/UIViewAttribute.h"
#include "sdk/core/navigation/Navigator.h"

namespace game
{

// A screen: the first component on the top node of its template. Screens are opened and closed by UIKit.
class UIView : public Component, public sdk::INavigable
{
public:
    static constexpr UIViewAttribute Attribute{}; // each class has its own

    // A screen that wants to know something has its own: `OpenAsync<WinPopup>({.reward = 25})`.
    struct Args
    {
    } args;

protected:
    // ---- What a screen does
    virtual Ref<BaseLogic> CreateLogic() { return node.Add<BaseLogic>(); }
    virtual void ScriptGenerator() {} // sets up what depends on the arguments; once
    virtual void AddEvent() {}        // listens to events; once

    virtual void OnBeforeStart() {}
    virtual void OnEnter() {}      // once, before its first frame
    virtual void OnRefresh() {}    // opened again, or uncovered by a close; may come before OnEnter
    virtual void OnDeviceBack() {} // the phone's back key, for the topmost screen
    virtual void OnExit() {}       // before it goes

    const Ref<Node> _root = FindChild("root"); // keeps clear of notch and bars

private:
    friend class UIKit;

    void Initialize(); // the first call counts
    void Refresh();
    void DeviceBack();
    void Exit();
    void TellIsOnTop();

    void OnStart() final;

    sdk::RoutePath RoutePath() const override { return sdk::RoutePath(_screen.attribute.path); }
    Ref<sdk::LifecycleController> Controller() override;
    void OnNavigationCreate() override { Initialize(); }

    ScreenClass _screen;
    Ref<BaseLogic> _baseLogic;
    bool _isInitialized = false;
};

} // namespace game
