#pragma once

#include "sdk/uikit/KivoApp.h"

namespace game
{

class QNGameTranslator : public sdk::ITranslator
{
public:
    std::string GetRegionCode() const override; // the device's language unless another one was set
    void SetRegionCode(const std::string& regionCode) override;
    std::string GetText(const std::string& key) const override;
};

} // namespace game
