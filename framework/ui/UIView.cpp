/*
 * Drives a screen through its life: one-time setup, start, refresh, back key and exit. Setup is
 * reached from OnNavigationCreate or OnStart, whichever comes first. After that, each step goes to
 * the BaseLogic component before the screen's own callback, so shared logic has already reacted
 * when the screen's code runs.
 */
#include "framework/ui/UIView.h"

#include "framework/App.h"
#include "framework/adaptation/SafeAreaSizer.h"
#include "framework/events/Define.h"
#include "framework/events/EventKit.h"
#include "sdk/core/log/Log.h"

namespace game
{

// If this throws, it can be called again.
void UIView::Initialize()
{
    // The flag is set before the work starts, so a nested call from CreateLogic or ScriptGenerator
    // returns at once instead of recursing.
    if (std::exchange(_isInitialized, true))
        return;
    try
    {
        sdk::Log::D("OnInitialized");
        _baseLogic = CreateLogic();
        if (!_baseLogic)
            _baseLogic = node.Add<BaseLogic>();
        _baseLogic->Setup();
        ScriptGenerator();
    }
    catch (...)
    {
        _isInitialized = false;
        throw;
    }
}

Ref<sdk::LifecycleController> UIView::Controller()
{
    return _baseLogic ? _baseLogic->Controller() : nullptr;
}

void UIView::OnStart()
{
    Initialize();
    _baseLogic->OnBeforeStart();
    OnBeforeStart();
    Ref<Node> adapted = _root ? _root : Ref(node);
    if (!adapted->Get<SafeAreaSizer>())
        adapted->Add<SafeAreaSizer>();
    AddEvent();
    _baseLogic->OnEnter();
    DispatchShownAtTop();
    OnEnter();
}

void UIView::Refresh()
{
    _baseLogic->OnRefresh();
    DispatchShownAtTop();
    OnRefresh();
}

void UIView::DeviceBack()
{
    _baseLogic->OnDeviceBack();
    OnDeviceBack();
}

void UIView::Exit()
{
    App::Event->RemoveEventTarget(this);
    _baseLogic->OnExit();
    OnExit();
}

void UIView::DispatchShownAtTop()
{
    LogKit::Guard(
        [&] { App::Event->DispatchEvent(Define::Event::OnUIViewShowAtTop, std::string(_screen.name)); });
}

} // namespace game
