#include "sdk/uikit/widgets/KivoButton.h"

#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

Ref<KivoButton> KivoButton::Create(Ref<Node> parent, const KivoButtonProps& props)
{
    Ref<KivoButton> button = KivoAssetManager::GetComponent<KivoButton>("widgets/kivo_button", parent);
    if (button)
        button->Init(props);
    return button;
}

void KivoButton::Init(const KivoButtonProps& props)
{
    SetStyleCode(props.styleCode.empty() ? "Default:Primary" : props.styleCode);
    ShowSprite(_leading, props.leadingPath);
    ShowText(_action, props.actionKey);
    ShowSprite(_trailing, props.trailingPath);
    ShowText(_info, props.infoKey);
    ShowText(Child("txt_summary"), props.summaryKey);
    DistributeWidth();
}

// Shrinks the icon and its label alike until both fit into `width`.
static void FitPart(Ref<Node> icon, Ref<Node> label, float iconSize, float width)
{
    const float textWidth = label->Shown() ? label->TextSize().x : 0;
    const float fullWidth = textWidth + (icon->Shown() ? iconSize : 0);
    const float scale = fullWidth > width ? std::max(0.f, width / fullWidth) : 1;
    icon->size = Vec2{iconSize, iconSize} * scale;
    label->maxSize.x = scale < 1 ? std::max(1.f, textWidth * scale) : 0; // 0: unlimited
}

// The first icon and label share the button with the second ones, if there are any.
void KivoButton::DistributeWidth()
{
    const float width = node.Area().Size().x, room = std::max(0.f, width - 2 * (width > 540 ? 28 : 16));
    const bool hasFirst = _leading->Shown() || _action->Shown(),
               hasSecond = _trailing->Shown() || _info->Shown();
    FitPart(_leading, _action, _iconSize, hasSecond ? room / 1.1f * 0.6f - 24 : room);
    FitPart(_trailing, _info, _iconSize, hasFirst ? room / 1.1f * 0.5f - 24 : room);
    PlaceFirstGap();
}

// The gap after the first visible part is wider than the others.
void KivoButton::PlaceFirstGap()
{
    const Ref<Node> parts[]{_leading, _action, _trailing, _info};
    auto first = std::ranges::find_if(parts, &Node::Shown);
    _gap->Show(std::ranges::count_if(parts, &Node::Shown) > 1);
    _gap->BringToFront();
    if (_gap->Shown())
        _gap->SetIndex((*first)->Index() + 1);
}

} // namespace sdk
