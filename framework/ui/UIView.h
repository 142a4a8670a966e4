#pragma once

#include "framework/ui/BaseLogic.h"
#include "framework/ui/UIViewAttribute.h"
#include "sdk/core/navigation/Navigator.h"

namespace game
{

// Base class of screens: the first component on the root node of a template. UIKit opens and closes them.
class UIView : public Component, public sdk::INavigable
{
public:
    static constexpr UIViewAttribute Attribute{}; // each screen class declares its own

    // Arguments from UIKit::OpenAsync. A screen class that takes some declares its own struct:
    // `OpenAsync<WinPopup>({.reward = 25})`.
    struct Args
    {
    } args;

protected:
    // ---- Callbacks for derived classes
    virtual Ref<BaseLogic> CreateLogic() { return nullptr; } // null: a BaseLogic that does nothing
    virtual void ScriptGenerator() {}                        // called once, with `args` set
    virtual void AddEvent() {}                               // called once, to add listeners to EventKit

    virtual void OnBeforeStart() {}
    virtual void OnEnter() {}      // called once, before the first frame
    virtual void OnRefresh() {}    // opened again, or uncovered by a close; may come before OnEnter
    virtual void OnDeviceBack() {} // the back key was pressed while this screen is topmost
    virtual void OnExit() {}       // before the screen is destroyed

    const Ref<Node> _root = FindChild("root"); // gets the SafeAreaSizer; null: `node` does

private:
    friend class UIKit;

    void Initialize(); // only the first call has an effect
    void Refresh();
    void DeviceBack();
    void Exit();
    void DispatchShownAtTop();

    void OnStart() final;

    sdk::RoutePath RoutePath() const override { return sdk::RoutePath(_screen.attribute.path); }
    Ref<sdk::LifecycleController> Controller() override;
    void OnNavigationCreate() override { Initialize(); }

    ScreenClass _screen;
    Ref<BaseLogic> _baseLogic;
    bool _isInitialized = false;
};

} // namespace game
