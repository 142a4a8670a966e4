#include "game/flow/JourneyLogic.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/player/PrefsDefines.h"
#include "game/flow/player/RemoteConfigManager.h"
#include <algorithm>

namespace game::JourneyLogic
{

int CurrentStage()
{
    return std::max(App::LocalStorage->GetCount(PrefsDefines::JourneyLevel), 1);
}

void SaveCurrentStage(int stage)
{
    App::LocalStorage->SetData(PrefsDefines::JourneyLevel, stage);
    App::LocalStorage->Save();
}

bool IsJourneyAvailable()
{
    return RemoteConfigManager::Instance().journey.enable &&
           (App::LocalStorage->GetData(PrefsDefines::JourneyUnlockShow, false) ||
            GetLeftCountToUnlock() == 0);
}

int GetLeftCountToUnlock()
{
    int cleared = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum);
    return std::max(RemoteConfigManager::Instance().journey.validation, cleared) - cleared;
}

void ForceSaveJourneyUnlockShow()
{
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockShow, true);
    App::LocalStorage->SetTimestamp(PrefsDefines::JourneyUnlockShowTimestamp);
}

// Also while there is no Journey yet: what was played before it comes has counted.
void UpdateJourneyUnlock()
{
    if (App::LocalStorage->GetData(PrefsDefines::JourneyUnlockShow, false) || GetLeftCountToUnlock() == 0)
        return;
    int cleared = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum);
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockLevelNum, cleared + 1);
    App::LocalStorage->Save();
}

} // namespace game::JourneyLogic
