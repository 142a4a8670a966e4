#include "sdk/debug/KivoDebugger.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/debug/panel/DebugOptionsController.h"

namespace sdk
{

namespace
{
struct DebugViewAdapter : IDebuggerViewAdapter // the default
{
    DebugOptionsController& panel = DebugOptionsController::Instance();

    DebugViewAdapter()
    {
        panel.IsVisible.Connect(this,
                                [this](bool isVisible) { VisibilityChanged.SetIfDifferent(isVisible); });
    }
    void ShowMonitor() override { panel.ShowMonitor(); }
    void CloseMonitor() override { panel.HideMonitor(); }
};
} // namespace

void KivoDebugger::SetViewAdapterFactory(ViewAdapterFactory factory)
{
    if (_view)
        return Log::W("[KivoDebugger] View adapter already configured; ignoring new factory.");
    _factory = std::move(factory);
}

engine::Task KivoDebugger::ShowAdsMonitor()
{
    while (!KivoSdk::ObservableInitialized().Get())
        co_await KivoSdk::ObservableInitialized();
    if (!_view)
    {
        _view = _factory ? _factory() : std::make_unique<DebugViewAdapter>();
        _view->VisibilityChanged.Connect(
            this, [this](bool isVisible) { OnVisibleChanged.SetIfDifferent(isVisible); });
    }
    _view->ShowMonitor();
}

engine::Task KivoDebugger::CloseAdsMonitor()
{
    if (_view)
        _view->CloseMonitor();
    co_return;
}

} // namespace sdk
