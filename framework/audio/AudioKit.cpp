/*
 * Manages a fixed set of AudioAgents per sound type and picks one for each new sound. Init has to
 * run first, as it creates the agents and ties the volume and mute values to them and to the local
 * storage. After that, Update must be called regularly: it runs completion callbacks and frees
 * channels for reuse.
 */
#include "framework/audio/AudioKit.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include <algorithm>

namespace game
{

void AudioKit::Init()
{
    AddAgents(SoundType::BGM, 1, BGMVolume, "BGM_VOLUME", BGMMute, "BGM_MUTE");
    AddAgents(SoundType::Voice, 5, VoiceVolume, "VOICE_VOLUME", VoiceMute, "VOICE_MUTE");
    AddAgents(SoundType::UI, 5, UIVolume, "UI_VOLUME", UIMute, "UI_MUTE");
    AddAgents(SoundType::Scene, 5, SceneVolume, "SCENE_VOLUME", SceneMute, "SCENE_MUTE");
}

void AudioKit::AddAgents(SoundType type, int count, Value<float>& volume, const char* volumeKey,
                         Value<bool>& mute, const char* muteKey)
{
    // The handlers below keep a reference to this deque. That works because std::map never moves
    // its elements.
    Agents& agents = _agents.try_emplace(type, count).first->second;
    auto read = [&volume, volumeKey, &mute, muteKey] {
        float kept = App::LocalStorage->GetData(volumeKey, 1.f);
        // A stored value out of range, such as 1.5 or -0.2, is replaced by full volume rather than
        // clamped to the nearest limit.
        volume.Set(kept >= 0 && kept <= 1 ? kept : 1);
        mute.Set(App::LocalStorage->GetData(muteKey, 0) == 1);
    };
    read();
    App::LocalStorage->afterDataChange.Connect(this, read);
    volume.Connect(this, [&agents, volumeKey](float value) {
        for (AudioAgent& agent : agents)
            agent.source.volume = value;
        App::LocalStorage->SetData(volumeKey, value);
    });
    mute.Connect(this, [&agents, muteKey](bool value) {
        for (AudioAgent& agent : agents)
            agent.source.muted = value;
        App::LocalStorage->SetData(muteKey, int(value));
    });
}

int AudioKit::PlaySound(const std::string& path, SoundType type, bool isLoop,
                        std::function<void(Voice&)> onComplete, const std::string& packageName)
{
    Agents& agents = _agents[type];
    // Covers calls before Init and after Destroy. PopFreeAgent relies on this check, since it
    // dereferences the maximum of the channels.
    if (agents.empty())
        return -1;
    const int channel = PopFreeAgent(agents);
    agents[channel].PlaySound(path, isLoop, std::move(onComplete), packageName);
    // The channel is returned even if the asset couldn't be loaded.
    return channel;
}

int AudioKit::PopFreeAgent(Agents& agents)
{
    // A channel stopped since the last Update is not Free yet, so it is passed over here.
    auto agent = std::ranges::find(agents, PlayState::Free, &AudioAgent::playState);
    if (agent == agents.end())
    {
        // With positions 2, 7 and 4, channel 1 is taken; on a tie, the lowest number wins.
        agent =
            std::ranges::max_element(agents, {}, [](const AudioAgent& busy) { return busy.source.position; });
        // The interrupted sound's callback is not called: PlaySound replaces it.
        agent->Stop();
        LogKit::W("强制停止播放器：" + std::to_string(agents.size()));
    }
    return int(agent - agents.begin());
}

AudioAgent* AudioKit::Find(int channel, SoundType type, const char* complaint)
{
    Agents& agents = _agents[type];
    // With five channels, 0 to 4 are valid. The -1 of a failed PlaySound can be passed in and only
    // logs a warning.
    if (channel >= 0 && channel < int(agents.size()))
        return &agents[channel];
    LogKit::W(complaint + std::to_string(channel));
    return nullptr;
}

void AudioKit::StopSound(int channel, SoundType type)
{
    if (AudioAgent* agent = Find(channel, type, "不存在该channel："))
        agent->Stop();
}

void AudioKit::PauseSound(int channel, SoundType type)
{
    AudioAgent* agent = Find(channel, type, "该音频不处于活动状态：");
    // Without this check, pausing a Free channel would keep it from being found as free.
    if (agent && agent->playState == PlayState::Playing)
        agent->Pause();
}

void AudioKit::ResumeSound(int channel, SoundType type)
{
    AudioAgent* agent = Find(channel, type, "该音频不处于活动状态：");
    if (agent && agent->playState == PlayState::Pause)
        agent->Resume();
}

void AudioKit::Update()
{
    for (SoundType type : {SoundType::BGM, SoundType::Voice, SoundType::UI, SoundType::Scene})
        for (AudioAgent& agent : _agents[type])
            agent.OnUpdate();
}

void AudioKit::Destroy()
{
    // Empties the deques but keeps the map entries, because the volume and mute handlers still
    // refer to them.
    for (auto& [type, agents] : _agents)
        agents.clear();
}

} // namespace game
