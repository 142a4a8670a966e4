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

static ModeTopData LoadTopData(ENumGameMode mode)
{
    return ModeTopData(mode, App::LocalStorage->PlayerID());
}

PlayerData::PlayerData()
    : _easy(LoadTopData(ENumGameMode::Easy)), _normal(LoadTopData(ENumGameMode::Normal)),
      _hard(LoadTopData(ENumGameMode::Hard))
{
    FinishLoading();
    App::LocalStorage->afterDataChange.Connect(this, &PlayerData::Reload);
    ThisDevice().paused.Connect(this, &PlayerData::RetrySaves);
    ThisDevice().quitting.Connect(this, &PlayerData::RetrySaves);
}

void PlayerData::RetrySaves()
{
    for (ModeTopData* top : {&_easy, &_normal, &_hard})
        top->RetrySave();
}

void PlayerData::Reload()
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        *prop = GameProp(prop->PropType());
    CoinData = game::CoinData();
    FileWriter::Instance().Finish(); // top scores may still be in the write queue
    _easy = LoadTopData(ENumGameMode::Easy);
    _normal = LoadTopData(ENumGameMode::Normal);
    _hard = LoadTopData(ENumGameMode::Hard);
    FinishLoading();
}

void PlayerData::FinishLoading()
{
    // If the file with the top scores was lost, LocalStorage still has the highest stages.
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard})
        if (ModeTopData& top = *GetModeTopData(mode); top.onceCareerTopStage <= 0)
            top.CheckOnceCareerTopStage(ClearedStage(mode));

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
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        if (prop->PropType() == type)
            return prop;
    return nullptr;
}

void PlayerData::RefreshDailyFreeAdToday()
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        prop->RefreshDailyFreeAdToday();
}

std::optional<PropConfig::PropType> PlayerData::CheckItemUnlockStatus()
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        if (prop->CheckUnlockShow())
            return prop->PropType();
    return {};
}

int PlayerData::ClearedStage(ENumGameMode mode)
{
    return App::LocalStorage->GetCount(Format(PrefsDefines::ClassicClearedStage, mode));
}

ModeTopData* PlayerData::GetModeTopData(ENumGameMode mode)
{
    ModeTopData* top = mode == ENumGameMode::Easy     ? &_easy
                       : mode == ENumGameMode::Normal ? &_normal
                       : mode == ENumGameMode::Hard   ? &_hard
                                                      : nullptr;
    if (top)
        top->CheckReset(); // the date may have changed since the last call
    return top;
}

void PlayerData::DeleteAllScoreRecordsData()
{
    for (ModeTopData* top : {&_easy, &_normal, &_hard})
        top->DeleteSaveFile();
}

int PlayerData::GetDaysSinceFirstInstall() const
{
    constexpr long long Day = 86'400;
    long long first = App::LocalStorage->GetTimestamp(PrefsDefines::FirstInstallTimestamp);
    return int(std::clamp(Utility::Time::GetTimestamp() / Day - first / Day, 0LL, 1'000'000LL));
}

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
