/*
 * Plays music and effects through App::Audio and saves the mute settings. PlaySoundByName records
 * the channel of the latest sound under its name, and StopSoundByChannel uses that record to find
 * what to stop.
 */
#include "game/services/AudioManager.h"

#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"

namespace game
{

namespace
{
struct Channels
{
    std::map<std::string, int> byName;
};
} // namespace

void AudioManager::Init()
{
    App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg", SoundType::BGM, true);
    LogKit::I("AudioManager Init...");
}

void AudioManager::SetBgmMute(bool isMute)
{
    App::Audio->BGMMute.SetIfDifferent(isMute);
    App::LocalStorage->Save();
}

void AudioManager::SetSoundMute(bool isMute)
{
    // Effects are spread over three mutes, which have to change together to act as one setting.
    for (Value<bool>* mute : {&App::Audio->SceneMute, &App::Audio->VoiceMute, &App::Audio->UIMute})
        mute->SetIfDifferent(isMute);
    App::LocalStorage->Save();
}

void AudioManager::PlayButtonClickSound(Utility::BtnSoundType type)
{
    if (type == Utility::BtnSoundType::NormalClick)
        PlaySoundByName("btn_click");
}

void AudioManager::PlaySoundByName(const std::string& name)
{
    int channel = App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Sound/" + name + ".ogg", SoundType::UI);
    auto& byName = The<Channels>().byName;
    // If btn_click had channel 3 and stage_clear now gets 3, the old entry must go, or stopping
    // btn_click would cut off stage_clear.
    std::erase_if(byName, [&](const auto& other) { return other.second == channel; }); // channel was reused
    byName[name] = channel;
}

void AudioManager::StopSoundByChannel(const std::string& name)
{
    // extract also removes the entry, and its result is empty for an unknown name, so a second
    // stop does nothing.
    if (auto playing = The<Channels>().byName.extract(name))
        App::Audio->StopSound(playing.mapped(), SoundType::UI);
}

} // namespace game
