#pragma once

#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <functional>
#include <memory>

namespace sdk
{

// The UI of the debug tools. An app can replace the default, the SDK's debug panel, see
// SetViewAdapterFactory.
class IDebuggerViewAdapter : public engine::Service
{
public:
    engine::Value<bool> VisibilityChanged; // whether the monitor or the panel is open
    virtual void ShowMonitor() = 0;        // a small overlay; a tap on it opens the debug panel
    virtual void CloseMonitor() = 0;
};

// Entry point to the SDK's debug tools, which are created when the monitor is first shown.
class KivoDebugger : public engine::Service
{
public:
    static KivoDebugger& Instance() { return engine::The<KivoDebugger>(); }

    // Tasks, so that an exception of the app's own view is logged and doesn't reach the caller.
    engine::Task ShowAdsMonitor(); // waits until the SDK is initialized
    engine::Task CloseAdsMonitor();
    engine::Value<bool> OnVisibleChanged;

    using ViewAdapterFactory = std::function<std::unique_ptr<IDebuggerViewAdapter>()>;
    void SetViewAdapterFactory(ViewAdapterFactory factory); // call it before ShowAdsMonitor

private:
    ViewAdapterFactory _factory;
    std::unique_ptr<IDebuggerViewAdapter> _view;
};

} // namespace sdk
