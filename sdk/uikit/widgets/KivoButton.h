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

// Create adds one to a node. Templates set the contents by the same names:
//     "/btn_ok": {"use": "Resources/widgets/kivo_button", "KivoButton": {"actionKey": "k_common_ok"}}
class KivoButton : public KivoUIBase
{
public:
    static Ref<KivoButton> Create(Ref<Node> parent, const KivoButtonProps& props);
    KivoButton();

    void Init(const KivoButtonProps& props);

private:
    void OnResize() override { DistributeWidth(); }
    void DistributeWidth();
    void PlaceFirstGap();

    struct Part
    {
        Ref<Node> icon, label;
        Vec2 iconSize = icon->size; // unless it has to shrink

        bool Shown() const { return icon->Shown() || label->Shown(); }
        void FitInto(float width) const;
    };

    Part _first{Child("leading_icon"), Child("txt_action")};
    Part _second{Child("trailing_icon"), Child("txt_info")};
    const Ref<Node> _gap = Child("gap"), _summary = Child("txt_summary");
};

} // namespace sdk
