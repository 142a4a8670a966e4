#include "game/screens/menu/SettingsView.h"

#include "engine/ui/Toggle.h"
#include "framework/audio/AudioKit.h"
#include "framework/resources/GameSettingData.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/player/PlayerData.h"
#include "game/screens/common/LocalizationUtil.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/common/Popup.h"
#include "game/services/AudioManager.h"
#include "game/services/StatisticsManager.h"
#include "game/services/VibrationManager.h"
#include "sdk/core/start/KivoSdk.h"

namespace game
{

using LocalizationUtil::Translate;
using Utility::UIButton::AddButtonListener;

void SettingsView::OnEnter()
{
    AddSwitch("btn_sound", !App::Audio->UIMute.Get(), [](bool isOn) {
        StatisticsManager::LogUserActionSoundClk(isOn);
        AudioManager::SetSoundMute(!isOn);
    });
    AddSwitch("btn_music", !App::Audio->BGMMute.Get(), [](bool isOn) {
        StatisticsManager::LogUserActionMusicClk(isOn);
        AudioManager::SetBgmMute(!isOn);
    });
    AddSwitch("btn_vibration", VibrationManager::IsVibrationOn(), [](bool isOn) {
        StatisticsManager::LogUserActionVibrationClk(isOn);
        VibrationManager::SetVibration(isOn);
    });
    AddButtonListener(Child("btn_how_to_play"), this, &SettingsView::PlayGuide);
    AddButtonListener(Child("btn_contact_us"), this, &SettingsView::ContactUs);
    const AppInfo& app = GameSettingData::Setting().appInfo;
    Child("txt_version")->text =
        Format("{0} {1}-{2}", Translate("k_game_title"), app.appVersion, app.appBuildCode);
    CloseOnTap(this);
}

// The whole row is the switch, and answers the finger like any button.
void SettingsView::AddSwitch(const std::string& row, bool isOn, std::function<void(bool)> change)
{
    Ref<Toggle> toggle = Child<Toggle>(row);
    toggle->SetSilently(isOn);
    toggle->changed.Calls(this, change);
    AddButtonListener(Child(row), this, [toggle] { toggle->Set(!toggle->IsOn()); });
}

// Nothing tells whether there is a mail application, so the player learns in any case where to write to.
void SettingsView::ContactUs()
{
    StatisticsManager::LogUserActionContactUsClk();
    PlayerData::Instance().ContactUs(Translate("k_mail_content_title"), Translate("k_mail_content_tip"));
    App::UI->OpenAsync<NoticePopView>({.text = sdk::KivoSdk::Details().EmailUrl});
}

void SettingsView::PlayGuide()
{
    StatisticsManager::LogUserActionHowToPlayClk();
    App::UI->Close<SettingsView>();
    GuideLogic::Instance().ForceStartGuide(args.startStyle);
}

} // namespace game
