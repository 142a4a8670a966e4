#pragma once

#include "sdk/core/values/KivoValue.h"
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace sdk
{

// A set of analytics destinations: {AnalyticsCapabilities::Firebase | AnalyticsCapabilities::Kivo}.
struct AnalyticsCapabilities
{
    // The numbers are part of stored user properties.
    enum Bit : int { Firebase = 1, Facebook = 2, Kivo = 4, Adjust = 8, ThinkingData = 16, AppsFlyer = 32 };
    static constexpr int Standard = Firebase | Facebook | Kivo;

    int Value = 0;

    bool HasCapability(int bits) const { return (Value & bits) == bits; }
    AnalyticsCapabilities Merge(AnalyticsCapabilities other) const { return {Value | other.Value}; }
    AnalyticsCapabilities RemoveCapability(int bits) const { return {Value & ~bits}; }
    std::string FlagStr() const; // for the log, a letter for each in this order: "FMK--Y"

    friend bool operator==(AnalyticsCapabilities, AnalyticsCapabilities) = default;
};

using EventParamsConvertor = std::function<KivoMap(const KivoMap&)>;

// Overrides how a single event is sent.
struct AppEventOptions
{
    std::optional<AnalyticsCapabilities> Capabilities = {}; // nullopt: the default destinations
    std::map<AnalyticsCapabilities::Bit, EventParamsConvertor> Convertors = {}; // by destination
    AnalyticsCapabilities Excluded = {}; // left out, also if the app's rules or the defaults name them

    KivoMap ParametersFor(AnalyticsCapabilities::Bit destination, const KivoMap& parameters) const;
};

using EventMatcher = std::function<bool(const std::string& eventName)>;

// Rules for events, by name.
template <class Rule> struct EventRules
{
    std::map<std::string, Rule> ExplicitEvents = {};
    std::vector<std::pair<EventMatcher, Rule>> PriorityRules = {}; // for others; the first match wins

    const Rule* GetRule(const std::string& eventName) const // nullptr: there is none
    {
        if (auto known = ExplicitEvents.find(eventName); known != ExplicitEvents.end())
            return &known->second;
        for (const auto& [isMeant, rule] : PriorityRules)
            if (!eventName.empty() && isMeant(eventName))
                return &rule;
        return nullptr;
    }
};

using EventNameConvertor = std::function<std::string(const std::string& eventName)>;

// How a transmitter converts an event; without convertors it is sent unchanged.
struct EventRule
{
    EventParamsConvertor ParamsConvertor = {};
    EventNameConvertor NameConvertor = {}; // only for AxonEventTrackingTransmitter
};

// Selects the events that a transmitter sends: those with a rule.
using EventTransmitStrategy = EventRules<EventRule>;

} // namespace sdk
