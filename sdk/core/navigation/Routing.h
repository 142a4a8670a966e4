#pragma once

#include "sdk/core/navigation/RoutePath.h"
#include <any>
#include <tuple>

namespace sdk
{

// Arguments that a page is opened with, by name.
using RouteArgs = std::map<std::string, std::any>;

// The current (top) page, and the one before it.
struct Routing
{
    RoutePath current = RoutePath::Invalid();
    RoutePath previous = RoutePath::Invalid();
    RouteArgs args;
    std::optional<bool> isDialog;

    bool IsValid() const { return *this != Routing{}; }

    // Ignores `args`, since std::any can't be compared.
    friend bool operator==(const Routing& a, const Routing& b)
    {
        return std::tie(a.current, a.previous, a.isDialog) == std::tie(b.current, b.previous, b.isDialog);
    }
};

} // namespace sdk
