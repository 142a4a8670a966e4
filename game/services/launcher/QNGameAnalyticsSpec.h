#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

class QNGameAnalyticsSpec : public sdk::IAnalyticsDelegate
{
public:
    QNGameAnalyticsSpec();
    const std::vector<std::string>& AttributionEvents() const override { return _attributionEvents; }

private:
    std::vector<std::string> _attributionEvents;
};

} // namespace game
