#pragma once

#include "engine/tasks/Future.h"

namespace sdk
{

// The store's review dialog, which asks the player for stars. The store decides whether the dialog appears,
// and never reports the rating.
class IStoreReview
{
public:
    virtual ~IStoreReview() = default;

    // Completes with an error message; empty on success.
    virtual engine::Future<std::string> RequestReview() = 0;
};

} // namespace sdk
