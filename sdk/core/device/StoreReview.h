#pragma once

#include "engine/core/Later.h"

namespace sdk
{

// The store's review dialog, which asks the player for stars. The store decides whether the dialog appears,
// and never reports the rating.
class IStoreReview
{
public:
    virtual ~IStoreReview() = default;
    virtual engine::Later<std::string> Ask() = 0; // completes with an error message; empty on success
};

} // namespace sdk
