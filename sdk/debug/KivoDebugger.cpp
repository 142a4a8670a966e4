#include "sdk/debug/KivoDebugger.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/debug/KivoDebugView.h"

namespace sdk
{

void KivoDebugger::SetViewAdapterFactory(ViewAdapterFactory factory)
{
    _factory = std::move(factory);
}

engine::Task KivoDebugger::ShowAdsMonitor()
{
    while (!KivoSdk::ObservableInitialized().Get())
        co_await KivoSdk::ObservableInitialized();
    if (!_view)
    {
        _view = _factory ? _factory() : std::make_unique<KivoDebugView>();
        _view->VisibilityChanged.Connect(this,
                                         [this](bool isVisible) { OnVisibleChanged.Change(isVisible); });
    }
    _view->ShowMonitor();
}

void KivoDebugger::CloseAdsMonitor()
{
    try
    {
        if (_view)
            _view->CloseMonitor();
    }
    catch (const std::exception& error)
    {
        Log::E("The monitor can't be closed:", "KivoDebugger", &error);
    }
}

} // namespace sdk
