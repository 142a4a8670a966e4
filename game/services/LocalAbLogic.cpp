/*
 * Picks a variant for each registered test and keeps it in local storage under a key derived from
 * the test's name. Init goes through the tests that Reg has stored, and Get then reads the result
 * from memory. A saved variant takes precedence over a new choice as long as it is still among the
 * test's values.
 */
#include "game/services/LocalAbLogic.h"

#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/reports/StatisticsManager.h"
#include <algorithm>
#include <numeric>

namespace game
{

void LocalAbLogic::Reg(const std::string& key, std::vector<std::string> values, std::vector<int> weights)
{
    _tests[key] = {std::move(values), std::move(weights)};
}

// Gives an empty text for an unknown key, and also for a known one before Init has run.
std::string LocalAbLogic::Get(const std::string& key) const
{
    auto test = _tests.find(key);
    return test == _tests.end() ? "" : test->second.value;
}

void LocalAbLogic::Init(bool isNewPlayer)
{
    for (auto& [key, test] : _tests)
        InitTest(key, test, isNewPlayer);
}

static bool IsUsable(const std::vector<int>& weights, size_t count)
{
    return weights.size() == count && std::ranges::all_of(weights, [](int weight) { return weight >= 0; }) &&
           std::accumulate(weights.begin(), weights.end(), 0LL) > 0;
}

static size_t ChooseVariant(const std::string& key, std::vector<int> weights, size_t count)
{
    if (!IsUsable(weights, count))
    {
        if (!weights.empty())
            LogKit::W("[LocalAbLogic] AB weight config invalid, key:" + key);
        // Equal weights replace an unusable list: three values get {1, 1, 1}. Only a list that was
        // actually given is worth the warning.
        weights.assign(count, 1);
    }
    int remaining = Random::Int(0, std::accumulate(weights.begin(), weights.end(), 0));
    size_t index = 0;
    // Takes the weights off the drawn number until it falls below zero. With {30, 70}, 29 ends at
    // index 0 and 30 at index 1; a weight of 0 is never chosen.
    while ((remaining -= weights[index]) >= 0)
        ++index;
    return index;
}

void LocalAbLogic::InitTest(const std::string& key, Test& test, bool isNewPlayer)
{
    if (test.values.empty())
        return LogKit::W("[LocalAbLogic] AB config missing, key:" + key);
    const std::string storageKey = "LocalAb_" + key;
    test.value = App::LocalStorage->GetData(storageKey, "");
    if (std::ranges::find(test.values, test.value) == test.values.end())
    {
        test.value = test.values[isNewPlayer ? ChooseVariant(key, test.weights, test.values.size()) : 0];
        // The first variant is neither saved nor reported for these players, so it is worked out
        // again at each Init.
        if (!isNewPlayer)
            return;
        App::LocalStorage->SetData(storageKey, test.value);
        App::LocalStorage->Save();
    }
    StatisticsManager::SetUserProperty(key, test.value);
}

} // namespace game
