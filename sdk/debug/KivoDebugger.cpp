#include "sdk/debug/KivoDebugger.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/debug/KivoDebugView.h"

namespace sdk
{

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
        _view = _factory ? _factory() : std::make_unique<KivoDebugView>();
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
