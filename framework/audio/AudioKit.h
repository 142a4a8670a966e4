#pragma once

#include "engine/core/Value.h"
#include "framework/audio/AudioAgent.h"
#include <deque>
#include <map>

namespace game
{

enum class SoundType { Voice, UI, Scene, BGM };

// Plays sounds on a few channels for each kind: one for music, five for each of the others. A channel is the
// number of a player, not of a sound: the next sound may get the same one.
class AudioKit : public Service
{
public:
    // Heard at once, and kept for this player.
    Value<float> BGMVolume, VoiceVolume, UIVolume, SceneVolume;
    Value<bool> BGMMute, VoiceMute, UIMute, SceneMute;

    void Init(); // as they were left

    // Gives the channel. When all are busy, the one that has played longest is taken over. `onComplete` is
    // called when the sound has ended by itself.
    int PlaySound(const std::string& path, SoundType type, bool isLoop = false,
                  std::function<void(Voice&)> onComplete = nullptr, const std::string& packageName = "",
                  float pitch = 1);
    void StopSound(int channel, SoundType type);
    void PauseSound(int channel, SoundType type);
    void ResumeSound(int channel, SoundType type);

    void Update();
    void Destroy(); // silence, for good

private:
    using Agents = std::deque<AudioAgent>;

    void AddAgents(SoundType type, int count, Value<float>& volume, const char* volumeKey, Value<bool>& mute,
                   const char* muteKey);
    int PopFreeAgent(Agents& agents);
    AudioAgent* Find(int channel, SoundType type, const char* complaint);

    std::map<SoundType, Agents> _agents;
};

} // namespace game
