#include "sdk/core/services/AccountManager.h"

#include "engine/core/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/services/AccountDataStore.h"
#include "sdk/core/services/AppProperty.h"
#include <array>
#include <cstdio>
#include <random>

namespace sdk
{

// A random UUID. The game's own chance stays as it is: it deals the boards.
static std::string NewDeviceId()
{
    std::random_device chance;
    std::array<unsigned, 4> bits{chance(), chance(), chance(), chance()};
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", bits[0], bits[1] >> 16, bits[1] & 0xFFF,
                  0x8000 | (bits[2] >> 16 & 0x3FFF), bits[2] & 0xFFFF, bits[3]);
    return text;
}

void AccountManager::Prepare()
{
    static constexpr auto Key = "device_id";
    std::string& id = AccountDataStore::Instance().DeviceId;
    id = AppProperty::GetString(Key, "");
    if (id.empty())
        AppProperty::SetString(Key, id = NewDeviceId());
    Log::D("DeviceId: " + ToSecretString(id, 2), "Account");
}

} // namespace sdk
