#pragma once

#include "framework/core/Singleton.h"
#include <map>
#include <vector>

namespace game
{

// Gives each player one variant of a test, keeps it, and reports it. Nobody starts it yet.
class LocalAbLogic : public Singleton<LocalAbLogic>
{
public:
    static constexpr const char* KivoAbModeTestKey = "kivo_ab_mode_test"; // "journey" or "endless"

    void Init(bool isNewPlayer); // only new players are drawn; all others have the first variant
    std::string Get(const std::string& key) const;

    // Before Init. One weight for each value, as `RegWeight` had them. Without, or with nonsense, all are
    // equal.
    void Reg(const std::string& key, std::vector<std::string> values, std::vector<int> weights = {});

private:
    struct Test
    {
        std::vector<std::string> values;
        std::vector<int> weights;
        std::string value = {}; // of this player
    };
    void InitTest(const std::string& key, Test& test, bool isNewPlayer);

    std::map<std::string, Test> _tests{{KivoAbModeTestKey, {{"journey", "endless"}, {0, 100}}}};
};

} // namespace game
