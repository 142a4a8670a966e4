#include "game/services/AudioManager.h"

#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include <cmath>

namespace game
{

namespace
{
struct Channels
{
    std::map<std::string, int> byName;
};

// The melody played by pairs that are removed in quick succession.
struct Melody
{
    size_t note = 0;
    double last = -100; // when the last note was played, in Clock::Game() seconds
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
    for (Value<bool>* mute : {&App::Audio->SceneMute, &App::Audio->VoiceMute, &App::Audio->UIMute})
        mute->SetIfDifferent(isMute);
    App::LocalStorage->Save();
}

void AudioManager::PlayButtonClickSound(Utility::BtnSoundType type)
{
    if (type == Utility::BtnSoundType::NormalClick)
        PlaySoundByName("btn_click");
}

void AudioManager::PlaySoundByName(const std::string& name, float pitch)
{
    int channel = App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Sound/" + name + ".ogg", SoundType::UI,
                                        false, nullptr, "", pitch);
    auto& byName = The<Channels>().byName;
    std::erase_if(byName, [&](const auto& other) { return other.second == channel; }); // channel was reused
    byName[name] = channel;
}

void AudioManager::PlayPairSound()
{
    constexpr int Semitones[] = {0, 2, 7, 9, 12, 9, 7, 2}; // D E A B D and back, in the key of the music
    constexpr double MaxPause = 2;
    auto& melody = The<Melody>();
    double now = Clock::Game();
    melody.note = now - melody.last < MaxPause ? (melody.note + 1) % std::size(Semitones) : 0;
    melody.last = now;
    PlaySoundByName("eliminate_tile", std::exp2(float(Semitones[melody.note]) / 12));
}

void AudioManager::StopSoundByChannel(const std::string& name)
{
    if (auto playing = The<Channels>().byName.extract(name))
        App::Audio->StopSound(playing.mapped(), SoundType::UI);
}

} // namespace game
