#pragma once

#include "framework/core/Singleton.h"
#include <map>
#include <vector>

namespace game
{

// Local A/B tests: assigns each player a variant, saves it and reports it as a user property. Not used yet.
class LocalAbLogic : public Singleton<LocalAbLogic>
{
public:
    static constexpr const char* KivoAbModeTestKey = "kivo_ab_mode_test"; // "journey" or "endless"

    void Init(bool isNewPlayer); // random for new players; all others get the first variant
    std::string Get(const std::string& key) const;

    // Registers a test; call it before Init. Without one valid weight per value, all are equally likely.
    void Reg(const std::string& key, std::vector<std::string> values, std::vector<int> weights = {});

private:
    struct Test
    {
        std::vector<std::string> values;
        std::vector<int> weights;
        std::string value = {}; // the variant of this player
    };
    void InitTest(const std::string& key, Test& test, bool isNewPlayer);

    std::map<std::string, Test> _tests{{KivoAbModeTestKey, {{"journey", "endless"}, {0, 100}}}};
};

} // namespace game
