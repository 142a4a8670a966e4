#pragma once

#include "framework/core/Singleton.h"

namespace game
{

// One debug action: a row of DebugView.
struct DebugData
{
    std::string ActionName, ButtonName; // "Add Coin", "Add"; without a button the row only shows a value
    std::function<void(const std::string& input)> Action = {};
    std::function<std::string()> Input = {}; // initial text of the input field; nullptr: the row has none
};

// The game's debug tools. While PlayerData::CheatingEnabled is on, a button opens them, but only in builds
// whose GameSetting "debugCode" has six digits.
class DebugLogic : public Singleton<DebugLogic>
{
public:
    DebugLogic(); // starts observing CheatingEnabled

    // All debug actions, in display order.
    std::vector<DebugData> DebugDataArray();

    void SetShowDebugFPS(bool value);
    bool ShowDebugFPS() const { return bool(_fps); }

    // The code is the six digits and the current hour: "12345617". Once it was accepted, it isn't asked for
    // again until CheatingEnabled is turned off.
    bool CheckCode(const std::string& typed);
    bool CheckNoPasswordMode() const;

private:
    void ShowButton(bool isShown);
    void DeletePasswordModeState();

    Ref<Node> _button, _fps;
};

} // namespace game
