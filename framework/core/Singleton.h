#pragma once

#include "engine/core/Service.h"
#include "framework/core/Names.h"

namespace game
{

// A part of the game of which each program has one, `class Wallet : public Singleton<Wallet>`. Any thread may
// be the first to ask for it.
template <class T> class Singleton : public Service
{
public:
    static T& Instance() { return The<T>(); }

    // For the flow that starts the game, and ends it. Being made calls neither.
    virtual void Initialize() {}
    virtual void Dispose() {}
};

} // namespace game
