#pragma once

#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"

namespace game
{

// Base class of services with one instance per program: `class Wallet : public Singleton<Wallet>`. The first
// call of Instance creates it and may come from any thread.
template <class T> class Singleton : public Service
{
public:
    static T& Instance() { return The<T>(); }

    // For setup and cleanup. Never called automatically: startup and shutdown code has to do it.
    virtual void Initialize() {}
    virtual void Dispose() {}
};

} // namespace game
