#include "sdk/core/start/KivoPackage.h"

#include "sdk/core/start/KivoSdk.h"
#include <algorithm>

namespace sdk
{

using engine::Task;

static KivoPackage::Packages ByPriority(KivoPackage::Packages packages)
{
    std::ranges::sort(packages, std::greater(), [](const auto& package) { return package->Priority; });
    return packages;
}

KivoPackage::KivoPackage(std::string name, Packages children, int priority)
    : Name(std::move(name)), Children(ByPriority(std::move(children))), Priority(priority)
{
}

Task KivoPackage::Run(Task (KivoPackage::*step)())
{
    try
    {
        co_await (this->*step)();
    }
    catch (const std::exception& error)
    {
        _hasFailed = true;
        KivoSdk::CrashCaptured(
            {"KivoPackage", "Initialization of package " + Name + " failed", &error, LogLevel::Error, true});
    }
}

Task KivoPackage::DispatchSyncInitialize()
{
    co_await Run(&KivoPackage::Initialize);
    if (_hasFailed)
        co_return;
    for (const auto& child : Children)
        co_await child->DispatchSyncInitialize();
}

void KivoPackage::DispatchAsyncInitialize()
{
    if (_hasFailed)
        return;
    Run(&KivoPackage::InitializeAsync);
    for (const auto& child : Children)
        child->DispatchAsyncInitialize();
}

Task KivoPackage::DispatchSwitchSession(std::string oldToken, std::string newToken)
{
    co_await SwitchSession(oldToken, newToken);
    for (const auto& child : Children)
        co_await child->DispatchSwitchSession(oldToken, newToken);
}

Task KivoPackage::DispatchClearAccountData()
{
    co_await ClearAccountData();
    for (const auto& child : Children)
        co_await child->DispatchClearAccountData();
}

} // namespace sdk
