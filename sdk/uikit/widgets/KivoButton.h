#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

// Contents of a KivoButton. Texts can be translation keys, images are sprites; empty ones are hidden.
struct KivoButtonProps
{
    std::string actionKey;    // main label
    std::string leadingPath;  // icon before the main label
    std::string infoKey;      // second label, such as a price
    std::string trailingPath; // icon before the second label
    std::string summaryKey;   // a second, smaller line
    std::string styleCode;    // empty: "Default:Primary"
};

class KivoButton : public KivoUIBase
{
public:
    static Ref<KivoButton> Create(Ref<Node> parent, const KivoButtonProps& props);

    void Init(const KivoButtonProps& props);

private:
    void OnResize() override { DistributeWidth(); }
    void DistributeWidth();
    void PlaceFirstGap();

    const Ref<Node> _leading = Child("leading_icon"), _action = Child("txt_action");
    const Ref<Node> _trailing = Child("trailing_icon"), _info = Child("txt_info"), _gap = Child("gap");
    const float _iconSize = _leading->size.x;
};

} // namespace sdk
