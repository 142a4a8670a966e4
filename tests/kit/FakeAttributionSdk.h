/*
 * Stands in for the real attribution SDK and appends what it is told to one string, `calls`, with
 * a space after each entry, so that a test can compare content and order in a single check. Calls
 * are recorded before an exception is thrown, so failed attempts show up too.
 */
#pragma once

#include "sdk/core/analytics/KivoAttribution.h"

namespace sdk
{

// A fake install-attribution SDK that records its calls.
struct FakeAttributionSdk : IAttributionSdk, engine::Service
{
    int failures = 0; // number of failing starts before one succeeds
    std::string id, calls;

    void SetDebugMode(bool isOn) override { calls += isOn ? "debug " : ""; }
    void Init(const std::string& devKey, const std::string& appId, const std::string&) override
    {
        calls += devKey + appId + " ";
    }
    void Start() override
    {
        calls += "start ";
        // With `failures` = 2, the first two starts throw and the third succeeds.
        if (failures-- > 0)
            throw std::runtime_error("not yet");
    }
    std::string AttributionId() override { return id; }
    void SendEvent(const std::string& name, const std::map<std::string, std::string>& parameters) override
    {
        calls += name + engine::ToJson(parameters) + " ";
        // An event of this name lets a test see how the caller copes with an SDK that throws.
        if (name == "broken")
            throw std::runtime_error("broken");
    }
    void SetConsentData(const AttributionConsent& consent) override
    {
        // For example, the answers yes, no and unanswered are recorded as "yn?".
        auto letter = [](std::optional<bool> answer) { return !answer ? '?' : *answer ? 'y' : 'n'; };
        calls += {letter(consent.IsUserSubjectToGdpr), letter(consent.DataUsage),
                  letter(consent.AdsPersonalization), ' '};
    }
    void LogAdRevenue(MediationNetwork network, const KivoMap&) override
    {
        calls += "revenue" + std::to_string(int(network)) + " ";
    }
    void UpdateServerUninstallToken(const std::string& token) override { calls += token + " "; }
};

} // namespace sdk
