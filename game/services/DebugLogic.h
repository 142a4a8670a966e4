#pragma once

#include "framework/core/Singleton.h"

namespace game
{

// Something that a developer can do to the running game: one row of DebugView.
struct DebugData
{
    std::string ActionName, ButtonName; // "Add Coin", "Add"; without the second it only shows something
    std::function<void(const std::string& input)> Action = {};
    std::function<std::string()> Input = {}; // what its field says at first; none: it has no field
};

// The game's tools for developers. While PlayerData::CheatingEnabled is on, a button leads to them, but only
// in a build that has six digits as its GameSetting "debugCode". Before, there is nothing of them.
class DebugLogic : public Singleton<DebugLogic>
{
public:
    DebugLogic(); // from now on it follows that switch

    // All that can be done, each with a short function: `AddHintDebugData` and its 23 sisters are rows of a
    // table.
    std::vector<DebugData> DebugDataArray();

    void SetShowDebugFPS(bool value);
    bool ShowDebugFPS() const { return bool(_fps); }

    // The code is those digits and the hour: "12345617". Whoever was let in once stays so until the switch is
    // off.
    bool CheckCode(const std::string& typed);
    bool CheckNoPasswordMode() const;

private:
    void ShowButton(bool isShown);
    void DeletePasswordModeState();

    Ref<Node> _button, _fps;
};

} // namespace game
