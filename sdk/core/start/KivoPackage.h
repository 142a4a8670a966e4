#pragma once

#include "engine/core/Service.h"
#include "engine/core/Task.h"
#include <memory>
#include <string>
#include <vector>

namespace sdk
{

// A part of the app that starts with the SDK, together with the parts that it is made of.
class KivoPackage : public engine::Service
{
public:
    using Packages = std::vector<std::shared_ptr<KivoPackage>>;

    explicit KivoPackage(std::string name, Packages children = {}, int priority = 0);

    const std::string Name;
    const Packages Children; // those of high priority first
    const int Priority;

    // Of this package and then of all below it, one after the other.
    engine::Task DispatchSyncInitialize();
    void DispatchAsyncInitialize(); // waits for none of them
    engine::Task DispatchSwitchSession(std::string oldToken, std::string newToken);
    engine::Task DispatchClearAccountData();

    // The first of its kind, this one included; none: null.
    template <class Package> Package* ObtainPackage()
    {
        auto* found = dynamic_cast<Package*>(this);
        for (size_t i = 0; i < Children.size() && !found; ++i)
            found = Children[i]->ObtainPackage<Package>();
        return found;
    }

protected:
    virtual engine::Task Initialize() { return {}; }      // the start waits for it
    virtual engine::Task InitializeAsync() { return {}; } // once all are initialised
    virtual engine::Task SwitchSession(std::string /*oldToken*/, std::string /*newToken*/) { return {}; }
    virtual engine::Task ClearAccountData() { return {}; }
};

class KivoRoot : public KivoPackage
{
public:
    explicit KivoRoot(Packages children = {}, int priority = 0)
        : KivoPackage("root", std::move(children), priority)
    {
    }
};

} // namespace sdk
