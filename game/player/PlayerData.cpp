/*
 * Holds the props, coins and Classic top scores of the current player and reloads them when
 * LocalStorage reports a change. The constructor and Reload share FinishLoading, which fills
 * _topData from files chosen by player id and mode, while the cheat setting and cleared stages
 * come from LocalStorage. Pausing or quitting gives failed score writes another try.
 */
#include "game/player/PlayerData.h"

#include "engine/host/Device.h"
#include "engine/host/FileWriter.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "framework/utility/MailKit.h"
#include "framework/utility/Time.h"
#include "game/player/PrefsDefines.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"

namespace game
{

PlayerData::PlayerData()
{
    FinishLoading();
    App::LocalStorage->afterDataChange.Connect(this, &PlayerData::Reload);
    ThisDevice().paused.Connect(this, &PlayerData::RetrySaves);
    ThisDevice().quitting.Connect(this, &PlayerData::RetrySaves);
}

void PlayerData::RetrySaves()
{
    for (auto& [mode, top] : _topData)
        top.RetrySave();
}

// Props and coins are assigned in place, so pointers from GetProp stay valid.
void PlayerData::Reload()
{
    for (GameProp* prop : Props())
        *prop = GameProp(prop->PropType());
    CoinData = game::CoinData();
    FileWriter::Instance().Finish(); // top scores may still be in the write queue
    FinishLoading();
}

void PlayerData::FinishLoading()
{
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard})
    {
        ModeTopData top(mode, App::LocalStorage->PlayerID());
        if (top.onceCareerTopStage <= 0) // its file may be lost: LocalStorage has the highest stage, too
            top.CheckOnceCareerTopStage(ClearedStage(mode));
        // On a reload this assigns to the existing entry, so pointers from GetModeTopData stay
        // valid, too.
        _topData.insert_or_assign(mode, top);
    }

    _cheatingEnabled.SetIfDifferent(App::LocalStorage->GetData(PrefsDefines::CheatStatus, false));
    if (_cheatingEnabled.Get())
        sdk::KivoSettings::Instance().DebugMode.Set(true); // not turned off here: may be on without it
    if (App::LocalStorage->GetTimestamp(PrefsDefines::FirstInstallTimestamp) == 0)
        App::LocalStorage->SetTimestamp(PrefsDefines::FirstInstallTimestamp);
    App::LocalStorage->Save();
    LogKit::I("PlayerData Init...");
}

GameProp* PlayerData::GetProp(PropConfig::PropType type)
{
    for (GameProp* prop : Props())
        if (prop->PropType() == type)
            return prop;
    return nullptr;
}

void PlayerData::RefreshDailyFreeAdToday()
{
    for (GameProp* prop : Props())
        prop->RefreshDailyFreeAdToday();
}

std::optional<PropConfig::PropType> PlayerData::CheckItemUnlockStatus()
{
    // Stops at the first hit in the order of Props(), so later props are not checked in this call.
    for (GameProp* prop : Props())
        if (prop->CheckUnlockShow())
            return prop->PropType();
    return {};
}

// Reads LocalStorage, not _topData, so FinishLoading can use it before the entry of a mode exists.
int PlayerData::ClearedStage(ENumGameMode mode)
{
    return App::LocalStorage->GetCount(Format(PrefsDefines::ClassicClearedStage, mode));
}

ModeTopData* PlayerData::GetModeTopData(ENumGameMode mode)
{
    auto top = _topData.find(mode);
    if (top == _topData.end())
        return nullptr;
    top->second.CheckReset(); // the date may have changed since the last call
    return &top->second;
}

// The entries stay in the map with their scores reset, so GetModeTopData still finds them.
void PlayerData::DeleteAllScoreRecordsData()
{
    for (auto& [mode, top] : _topData)
        top.DeleteSaveFile();
}

int PlayerData::GetDaysSinceFirstInstall() const
{
    constexpr long long Day = 86'400;
    long long first = App::LocalStorage->GetTimestamp(PrefsDefines::FirstInstallTimestamp);
    // Each time is cut to whole days before subtracting: 86,399 and 86,400 are one second but one
    // day apart. A clock set back to before the install gives 0, and the upper limit keeps the
    // result within int.
    return int(std::clamp(Utility::Time::GetTimestamp() / Day - first / Day, 0LL, 1'000'000LL));
}

// Unlike FinishLoading, this also turns the SDK's debug mode off.
void PlayerData::SetCheatingEnabled(bool isEnabled)
{
    App::LocalStorage->SetData(PrefsDefines::CheatStatus, isEnabled);
    App::LocalStorage->Save();
    sdk::KivoSettings::Instance().DebugMode.Set(isEnabled);
    _cheatingEnabled.SetIfDifferent(isEnabled);
}

void PlayerData::ContactUs(const std::string& title, const std::string& message) const
{
    const auto& account = sdk::AccountDataStore::Instance();
    App::Mail->SendMailByMailApp({sdk::KivoSdk::Details().EmailUrl}, title, message,
                                 account.Uid().empty() ? "Unknown" : account.Uid(),
                                 account.CurrentDevice.DeviceId);
}

} // namespace game
