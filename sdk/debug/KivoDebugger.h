#pragma once

#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <functional>
#include <memory>

namespace sdk
{

// What shows the debug tools. An app may bring one of its own; the SDK's is KivoDebugView.
class IDebuggerViewAdapter : public engine::Service
{
public:
    engine::Value<bool> VisibilityChanged; // is anything of it to be seen?
    virtual void ShowMonitor() = 0;        // small, over the game; from there one gets to all the rest
    virtual void CloseMonitor() = 0;
};

// The way to the SDK's debug tools. Before somebody asks for them there is nothing of them.
class KivoDebugger : public engine::Service
{
public:
    static KivoDebugger& Instance() { return engine::The<KivoDebugger>(); }

    engine::Task ShowAdsMonitor(); // as soon as the SDK has started
    void CloseAdsMonitor();
    engine::Value<bool> OnVisibleChanged;

    using ViewAdapterFactory = std::function<std::unique_ptr<IDebuggerViewAdapter>()>;
    void SetViewAdapterFactory(ViewAdapterFactory factory); // before the monitor is shown

private:
    ViewAdapterFactory _factory;
    std::unique_ptr<IDebuggerViewAdapter> _view;
};

} // namespace sdk
