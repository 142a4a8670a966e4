#pragma once

#include <memory>

namespace engine
{

template <auto Free> struct Freeing
{
    void operator()(auto* thing) const { Free(thing); }
};

// Something of a C library, which `Free` gives back.
template <class Thing, auto Free> using Owned = std::unique_ptr<Thing, Freeing<Free>>;

} // namespace engine
