/*
 * Walks the package tree depth first, running a package's own hook before those of its children.
 * The two initialization passes visit siblings by falling priority, while the session and account
 * passes keep the order in which the children were given.
 */
#include "sdk/core/start/KivoPackage.h"

#include "sdk/core/start/KivoSdk.h"
#include <algorithm>

namespace sdk
{

using engine::Task;

static KivoPackage::Packages ByPriority(KivoPackage::Packages packages)
{
    // Sorts the copy, as Children is const. Priorities 0, 5, 1 run as 5, 1, 0; equal ones have no
    // guaranteed order, because this sort isn't stable.
    std::ranges::sort(packages, std::greater(), [](const auto& package) { return package->Priority; });
    return packages;
}

KivoPackage::KivoPackage(std::string name, Packages children, int priority)
    : Name(std::move(name)), Children(std::move(children)), Priority(priority)
{
}

Task KivoPackage::DispatchSyncInitialize()
{
    Log::D("Initializing package " + Name, "KivoPackage");
    if (!_isInitialized)
        co_await Initialize();
    // Not reached if Initialize throws, so a retry skips finished packages but still descends to
    // their children.
    _isInitialized = true;
    for (const auto& child : ByPriority(Children))
        co_await child->DispatchSyncInitialize();
}

Task KivoPackage::InitializeInBackground()
{
    try
    {
        co_await InitializeAsync();
    }
    catch (const std::exception& error)
    {
        KivoSdk::CrashCaptured(
            {"KivoPackage", "Initialization of package " + Name + " failed", &error, LogLevel::Error, true});
    }
}

void KivoPackage::DispatchAsyncInitialize()
{
    // Not awaited, so InitializeInBackground has to catch exceptions itself.
    InitializeInBackground();
    for (const auto& child : ByPriority(Children))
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
