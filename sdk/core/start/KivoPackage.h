#pragma once

#include "engine/tasks/Task.h"
#include "engine/tree/Service.h"
#include <memory>
#include <string>
#include <vector>

namespace sdk
{

// A module of the app that is initialized with the SDK. Packages form a tree.
class KivoPackage : public engine::Service
{
public:
    using Packages = std::vector<std::shared_ptr<KivoPackage>>;

    explicit KivoPackage(std::string name, Packages children = {}, int priority = 0);

    const std::string Name;
    const Packages Children;
    const int Priority; // packages with a higher one are initialized before their siblings

    // Each runs the matching function below for this package, then for its children, one after the other. The
    // SDK calls only the first two: the others are for apps whose users can change their account.
    engine::Task DispatchSyncInitialize(); // stops at an exception; the next call goes on with that package
    void DispatchAsyncInitialize();        // doesn't wait for any of them; exceptions are only reported
    engine::Task DispatchSwitchSession(std::string oldToken, std::string newToken);
    engine::Task DispatchClearAccountData();

    // Returns the first package of this type in the tree, starting with this one; nullptr if there is none.
    template <class Package> Package* ObtainPackage()
    {
        auto* found = dynamic_cast<Package*>(this);
        for (size_t i = 0; i < Children.size() && !found; ++i)
            found = Children[i]->ObtainPackage<Package>();
        return found;
    }

protected:
    virtual engine::Task Initialize() { return {}; }      // KivoSdk::Initialize waits for it
    virtual engine::Task InitializeAsync() { return {}; } // runs once all packages are initialized
    virtual engine::Task SwitchSession(std::string /*oldToken*/, std::string /*newToken*/) { return {}; }
    virtual engine::Task ClearAccountData() { return {}; }

private:
    engine::Task InitializeInBackground();

    bool _isInitialized = false;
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
