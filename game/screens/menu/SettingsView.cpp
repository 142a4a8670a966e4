/*
 * Builds the SDK's settings page from rows that are described as data, and connects them to the
 * game's own managers. OnEnter puts the page together: Preferences supplies the switches, and
 * Entrance the rows that lead elsewhere. Values flow from the game into KivoSettings when the page
 * is built, and a change by the player flows back through the callbacks of the switches. The page
 * closes this view through its CloseHandler.
 */
#include "game/screens/menu/SettingsView.h"

#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GuideLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/NoticePopView.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/uikit/settings/SettingPage.h"

namespace game
{

using LocalizationUtil::Translate;

static std::string Icon(const std::string& name)
{
    return "Assets/Kivo/UI/Bundle/Setting/" + name + ".png";
}

// OnChanged returns true: the game accepts every change.
static sdk::SwitchSetting Switch(const std::string& name, const std::string& icon,
                                 sdk::SettingData<bool>& setting, std::function<void(bool isOn)> change)
{
    // One name gives both the node and the text key: "sound" becomes "btn_sound" and
    // "k_set_sound". A new switch therefore needs a translation under that key.
    return {.Name = "btn_" + name,
            .EnabledTitle = "k_set_" + name,
            .Leading = Icon(icon),
            .SettingData = setting,
            .OnChanged = [change](bool isOn) { return change(isOn), true; }};
}

static sdk::EntranceSetting Entrance(const std::string& name, const std::string& title,
                                     const std::string& icon, std::function<void()> onTap)
{
    return {.Name = "btn_" + name,
            .Title = title,
            .Leading = Icon(icon),
            .Trailing = Icon("ic_arrow"),
            .OnTap = onTap};
}

// The game saves these settings itself. KivoSettings gets copies, for the page to show.
static sdk::GroupSetting Preferences()
{
    sdk::KivoSettings& settings = sdk::KivoSettings::Instance();
    // The game stores whether sound and music are muted, the page whether they are on, so both are
    // inverted here and again in the callbacks. Vibration is stored as on in both places. The
    // copies are refreshed each time the page is built, so that the switches start with the game's
    // current values.
    settings.SoundEffect.Set(!App::Audio->UIMute.Get());
    settings.Music.Set(!App::Audio->BGMMute.Get());
    settings.Vibration.Set(VibrationManager::IsVibrationOn());

    // A switch turned on arrives as true and becomes SetSoundMute(false).
    auto sound = Switch("sound", "ic_sound", settings.SoundEffect, [](bool isOn) {
        StatisticsManager::LogUserActionSoundClk(isOn);
        AudioManager::SetSoundMute(!isOn);
    });
    auto music = Switch("music", "ic_music", settings.Music, [](bool isOn) {
        StatisticsManager::LogUserActionMusicClk(isOn);
        AudioManager::SetBgmMute(!isOn);
    });
    auto vibration = Switch("vibration", "ic_shock", settings.Vibration, [](bool isOn) {
        StatisticsManager::LogUserActionVibrationClk(isOn);
        VibrationManager::SetVibration(isOn);
    });
    return {.Title = "k_set_preference", .Items = {sound, music, vibration}};
}

// It is unknown whether a mail app has opened, so the support address is always shown, too.
static void ContactUs()
{
    StatisticsManager::LogUserActionContactUsClk();
    PlayerData::Instance().ContactUs(Translate("k_mail_content_title"), Translate("k_mail_content_tip"));
    // The notice opens right after the mail request, without waiting for a result.
    App::UI->OpenAsync<NoticePopView>({.text = sdk::KivoSdk::Details().EmailUrl});
}

void SettingsView::OnEnter()
{
    auto howToPlay = Entrance("how_to_play", "k_set_how_play", "ic_how_to_play", [this] { PlayGuide(); });
    auto contactUs = Entrance("contact_us", "k_set_contact_us", "ic_message", ContactUs);
    // The rows appear in the order of PageItems: the tutorial by itself, then the group of
    // switches, then the information group with the contact row.
    sdk::SettingPage::Create({
        .AppBarSpec = {.Title = "k_title_setting"},
        .PageItems = {howToPlay, Preferences(), sdk::GroupSetting{"k_set_information", {contactUs}}},
        .Container = Child("card"),
        .CloseHandler = [] { App::UI->Close<SettingsView>(); },
        .CustomCheatHandler =
            [] {
                // Flips the stored state, so calling it twice restores the first one.
                PlayerData::Instance().SetCheatingEnabled(!PlayerData::Instance().CheatingEnabled().Get());
            },
    });
}

void SettingsView::PlayGuide()
{
    // The settings are closed before the guide starts, so that they don't cover it. The guide
    // receives the style that the opener of this view passed in args.
    StatisticsManager::LogUserActionHowToPlayClk();
    App::UI->Close<SettingsView>();
    GuideLogic::Instance().ForceStartGuide(args.startStyle);
}

} // namespace game
