#pragma once

#include "engine/tasks/Value.h"
#include "framework/audio/AudioAgent.h"
#include <deque>
#include <map>

namespace game
{

enum class SoundType { Voice, UI, Scene, BGM };

// Plays music and sound effects. Each SoundType has its own channels: one for BGM, five for each of the
// others. A channel number doesn't identify a sound: later sounds reuse the channel.
class AudioKit : public Service
{
public:
    // Changes take effect at once and are stored in LocalStorageKit. Volumes range from 0 to 1.
    Value<float> BGMVolume, VoiceVolume, UIVolume, SceneVolume;
    Value<bool> BGMMute, VoiceMute, UIMute, SceneMute;

    void Init(); // creates the channels and loads volumes and mutes

    // Returns the channel. If all channels are busy, the sound with the greatest playback position is
    // stopped and its channel reused. `onComplete` is called when the sound ends by itself, even if its
    // screen has closed: it must capture objects as Refs, never `this`.
    int PlaySound(const std::string& path, SoundType type, bool isLoop = false,
                  std::function<void(Voice&)> onComplete = nullptr, const std::string& packageName = "");
    void StopSound(int channel, SoundType type);
    void PauseSound(int channel, SoundType type);
    void ResumeSound(int channel, SoundType type);

    void Update();
    void Destroy(); // stops all sounds; PlaySound then returns -1

private:
    using Agents = std::deque<AudioAgent>;

    void AddAgents(SoundType type, int count, Value<float>& volume, const char* volumeKey, Value<bool>& mute,
                   const char* muteKey);
    int PopFreeAgent(Agents& agents);
    AudioAgent* Find(int channel, SoundType type, const char* complaint);

    std::map<SoundType, Agents> _agents;
};

} // namespace game
