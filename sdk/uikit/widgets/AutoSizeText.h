#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

// A text that grows up to `maxLine` lines. A longer one gets a smaller font.
class AutoSizeText : public KivoUIBase
{
public:
    AutoSizeText();

private:
    void OnResize() override { Fit(); }
    void OnFrame(float) override { Fit(); }
    void Fit();

    const int _maxLine = Setting("maxLine", 2);
};

} // namespace sdk
