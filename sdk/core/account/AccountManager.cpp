#include "sdk/core/account/AccountManager.h"

#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/Uuid.h"

namespace sdk
{

void AccountManager::Prepare()
{
    static constexpr auto Key = "device_id";
    std::string& id = AccountDataStore::Instance().DeviceId;
    id = AppProperty::GetString(Key, "");
    if (id.empty())
        AppProperty::SetString(Key, id = NewUuid());
    Log::D("DeviceId: " + ToSecretString(id, 2), "Account");
}

} // namespace sdk
