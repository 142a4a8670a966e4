#pragma once

#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <optional>

namespace sdk
{

// Has the SDK for a test, on a phone of its own with saved data.
class SdkPlayer
{
public:
    SdkPlayer();
    ~SdkPlayer();

    void Restart(); // the program ends, and begins again with what it has saved
    void Wait(float seconds) { _player->Wait(seconds); }
    std::vector<std::string> Errors() { return _player->Errors(); }

    // What analytics has written, a line each, without its time.
    std::string Reports() const;

    const engine::TemporaryFolder folder;

private:
    std::optional<engine::Player> _player;
};

} // namespace sdk
