#pragma once

#include "engine/core/Service.h"
#include <exception>
#include <string>
#include <variant>
#include <vector>

namespace sdk
{

// The app's reports about itself. There is no server for them, so each becomes a line in the offline log
// "analytics".
class KivoAnalytics : public engine::Service
{
public:
    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, long long>>>;

    static KivoAnalytics& Instance() { return engine::The<KivoAnalytics>(); }
    KivoAnalytics();

    void LogEvent(const std::string& eventName, const Parameters& parameters = {});
    void SetUserProperty(const std::string& key, const std::string& value);
    void LogException(const std::exception& exception);
};

} // namespace sdk
