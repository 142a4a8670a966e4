#pragma once

#include "engine/core/Service.h"
#include <string>

namespace sdk
{

// The ids of the player and of the device. Empty: none.
struct AccountDataStore
{
    static AccountDataStore& Instance() { return engine::The<AccountDataStore>(); }

    std::string Uid;
    std::string DeviceId; // made up at the first start
};

} // namespace sdk
