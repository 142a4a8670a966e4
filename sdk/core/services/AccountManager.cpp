/*
 * Loads the device id into AccountDataStore at startup, and creates and stores one on the first
 * run.
 */
#include "sdk/core/services/AccountManager.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/services/AccountDataStore.h"
#include "sdk/core/services/AppProperty.h"
#include "sdk/core/services/Uuid.h"

namespace sdk
{

void AccountManager::Prepare()
{
    static constexpr auto Key = "device_id";
    std::string& id = AccountDataStore::Instance().DeviceId;
    id = AppProperty::GetString(Key, "");
    // Assigns the new id through the reference, so the data store and the saved property agree.
    if (id.empty())
        AppProperty::SetString(Key, id = NewUuid());
    Log::D("DeviceId: " + ToSecretString(id, 2), "Account");
}

} // namespace sdk
