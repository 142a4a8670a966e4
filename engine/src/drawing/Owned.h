#pragma once

#include <memory>

namespace engine
{

template <auto Free> struct Deleter
{
    void operator()(auto* thing) const { Free(thing); }
};

// A unique_ptr to an object of a C library, which `Free` releases.
template <class Thing, auto Free> using Owned = std::unique_ptr<Thing, Deleter<Free>>;

} // namespace engine
