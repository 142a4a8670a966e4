/*
 * Fills in settings that older saves lack. The missing key is itself the sign that a player hasn't
 * been migrated, so existing values are left as they are and the extra steps for old players run
 * once.
 */
#include "game/flow/IssueFixUtil.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"

namespace game
{

// Returns true if the key was missing.
static bool SetDataIfNotHas(const char* key, bool value)
{
    if (App::LocalStorage->HasKey(key))
        return false;
    App::LocalStorage->SetData(key, value);
    return true;
}

void IssueFixUtil::NewPlayerDataFix()
{
    SetDataIfNotHas(PrefsDefines::HintUnlockDisabled, false);
    SetDataIfNotHas(PrefsDefines::FixJourneyUnlockDisabled, false);
    App::LocalStorage->Save();
}

void IssueFixUtil::OldPlayerDataFix()
{
    // The side effect depends on the key having been missing. Both steps share the single Save
    // below.
    if (SetDataIfNotHas(PrefsDefines::HintUnlockDisabled, true))
        PlayerData::Instance().HintProp.ForceHasShowUnlockTip();
    if (SetDataIfNotHas(PrefsDefines::FixJourneyUnlockDisabled, true))
        JourneyLogic::ForceSaveJourneyUnlockShow();
    App::LocalStorage->Save();
}

} // namespace game
