#pragma once

#include "engine/core/Service.h"
#include <map>
#include <set>
#include <string>

namespace sdk
{

struct ConnectivityTrack;

// What analytics hears of by itself: crashes, networks, notifications, variants of experiments. Those it
// hears of don't know that anybody reports.
class AnalyticsSources : public engine::Service
{
public:
    static AnalyticsSources& Instance() { return engine::The<AnalyticsSources>(); }

    void FollowCrashes(); // first of all
    void Follow();        // from now on

private:
    void TellNetwork(const ConnectivityTrack& track);
    void TellGroup();
    void TellExperiments();
    void Activate(const std::string& eventName);

    std::set<std::string> _activated;            // experiments whose event has come
    std::map<std::string, std::string> _awaited; // experiments, and the events that they wait for
};

} // namespace sdk
