#include "game/services/AudioManager.h"

#include "framework/App.h"
#include "framework/audio/AudioKit.h"

namespace game
{

namespace
{
struct Channels
{
    std::map<std::string, int> byName;
};
} // namespace

void AudioManager::PlaySoundByName(const std::string& name)
{
    int channel = App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Sound/" + name + ".ogg", SoundType::UI);
    auto& byName = The<Channels>().byName;
    std::erase_if(byName, [&](const auto& other) { return other.second == channel; }); // that one has ended
    byName[name] = channel;
}

void AudioManager::StopSoundByChannel(const std::string& name)
{
    if (auto playing = The<Channels>().byName.extract(name))
        App::Audio->StopSound(playing.mapped(), SoundType::UI);
}

} // namespace game
