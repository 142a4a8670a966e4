#pragma once

#include "engine/core/Later.h"

namespace sdk
{

// The question of the store that has sold the app: how many stars? The store decides whether the player
// sees it, and tells nobody what they say.
class IStoreReview
{
public:
    virtual ~IStoreReview() = default;
    virtual engine::Later<std::string> Ask() = 0; // gives an error; empty: it is done
};

} // namespace sdk
