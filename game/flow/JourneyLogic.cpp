#include "game/flow/JourneyLogic.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/flow/player/PrefsDefines.h"
#include "game/flow/player/RemoteConfigManager.h"
#include <algorithm>

namespace game
{

int JourneyLogic::CurrentStage()
{
    return std::max(App::LocalStorage->GetCount(PrefsDefines::JourneyLevel), 1);
}

void JourneyLogic::SaveCurrentStage(int stage)
{
    App::LocalStorage->SetData(PrefsDefines::JourneyLevel, stage);
    App::LocalStorage->Save();
}

bool JourneyLogic::IsJourneyAvailable()
{
    return RemoteConfigManager::Instance().journey.enable &&
           (App::LocalStorage->GetData(PrefsDefines::JourneyUnlockShow, false) ||
            GetLeftCountToUnlock() == 0);
}

int JourneyLogic::GetLeftCountToUnlock()
{
    int cleared = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum);
    return std::max(RemoteConfigManager::Instance().journey.validation, cleared) - cleared;
}

void JourneyLogic::ForceSaveJourneyUnlockShow()
{
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockShow, true);
    App::LocalStorage->SetTimestamp(PrefsDefines::JourneyUnlockShowTimestamp);
}

// Also while there is no Journey yet: stages that are cleared before it comes count, too.
void JourneyLogic::UpdateJourneyUnlock()
{
    if (App::LocalStorage->GetData(PrefsDefines::JourneyUnlockShow, false) || GetLeftCountToUnlock() == 0)
        return;
    int cleared = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum);
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockLevelNum, cleared + 1);
    App::LocalStorage->Save();
}

// ---- The running game

std::optional<GameStyleLogic::SaveKeys> JourneyLogic::Keys() const
{
    return SaveKeys{PrefsDefines::JourneyInGameData, PrefsDefines::JourneyGridData};
}

bool JourneyLogic::HasMode(ENumGameMode mode) const
{
    return mode == ENumGameMode::SuperHard || ClassicLogic::Instance().HasMode(mode);
}

void JourneyLogic::ProcessStageClear()
{
    SaveCurrentStage(GameLogic::Instance().InGameData->Stage + 1);
    GameLogic::Instance().ShowStageResult(0);
}

void JourneyLogic::ProcessCareerOver()
{
    GameLogic::Instance().OfferRelive();
}

void JourneyLogic::ProcessCareerFail()
{
    GameLogic::Instance().RetryStage(false);
}

} // namespace game
