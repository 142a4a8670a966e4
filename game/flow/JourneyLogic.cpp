#include "game/flow/JourneyLogic.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/PrefsDefines.h"

namespace game::JourneyLogic
{

int CurrentStage()
{
    return App::LocalStorage->GetData(PrefsDefines::JourneyLevel, 1);
}

void SaveCurrentStage(int stage)
{
    App::LocalStorage->SetData(PrefsDefines::JourneyLevel, stage);
    App::LocalStorage->Save();
}

} // namespace game::JourneyLogic
