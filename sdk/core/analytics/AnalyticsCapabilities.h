#pragma once

#include "sdk/core/values/KivoValue.h"
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace sdk
{

// A set of destinations: {AnalyticsCapabilities::Firebase | AnalyticsCapabilities::Kivo}.
struct AnalyticsCapabilities
{
    enum Bit : int { Firebase = 1, Facebook = 2, Kivo = 4, Adjust = 8, ThinkingData = 16, AppsFlyer = 32 };
    static constexpr int Standard = Firebase | Facebook | Kivo;

    int Value = 0;

    bool HasCapability(int bits) const { return (Value & bits) == bits; }
    AnalyticsCapabilities Merge(AnalyticsCapabilities other) const { return {Value | other.Value}; }
    AnalyticsCapabilities RemoveCapability(int bits) const { return {Value & ~bits}; }
    std::string FlagStr() const; // "FMK--Y", as the log has it

    friend bool operator==(AnalyticsCapabilities, AnalyticsCapabilities) = default;
};

using EventParamsConvertor = std::function<KivoMap(const KivoMap&)>;

// How one event is sent, where that differs from all others.
struct AppEventOptions
{
    std::optional<AnalyticsCapabilities> Capabilities = {};
    std::map<AnalyticsCapabilities::Bit, EventParamsConvertor> Convertors = {}; // for single destinations

    KivoMap ParametersFor(AnalyticsCapabilities::Bit destination, const KivoMap& parameters) const;
};

// What a transmitter makes of an event's parameters; without a convertor they pass unchanged.
struct EventRule
{
    EventParamsConvertor ParamsConvertor = {};
};

// Which events a transmitter takes.
struct EventTransmitStrategy
{
    using Matcher = std::function<bool(const std::string& eventName)>;

    std::map<std::string, EventRule> ExplicitEvents = {};
    std::vector<std::pair<Matcher, EventRule>> PriorityRules =
        {}; // for all others; the first that fits counts

    const EventRule* GetRule(const std::string& eventName) const; // null: the event is not for it
};

} // namespace sdk
