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

KivoButton::KivoButton()
{
    const KivoButtonProps props{.actionKey = Setting("actionKey", ""),
                                .leadingPath = Setting("leadingPath", ""),
                                .infoKey = Setting("infoKey", ""),
                                .trailingPath = Setting("trailingPath", ""),
                                .summaryKey = Setting("summaryKey", ""),
                                .styleCode = Setting("styleCode", "")};
    if (props.actionKey + props.leadingPath + props.infoKey + props.trailingPath + props.summaryKey != "")
        Init(props);
}

void KivoButton::Init(const KivoButtonProps& props)
{
    for (Part* part : {&_first, &_second}) // icons that had to shrink; the style may set another size
        part->icon->size = part->iconSize;
    SetStyleCode(props.styleCode.empty() ? "Default:Primary" : props.styleCode);
    for (Part* part : {&_first, &_second})
        part->iconSize = part->icon->size;
    ShowSprite(_first.icon, props.leadingPath);
    ShowText(_first.label, props.actionKey);
    ShowSprite(_second.icon, props.trailingPath);
    ShowText(_second.label, props.infoKey);
    ShowText(_summary, props.summaryKey);
    DistributeWidth();
}

void KivoButton::DistributeWidth()
{
    constexpr float FirstGap = 24; // see PlaceFirstGap
    const float width = node.Area().Size().x, room = std::max(0.f, width - 2 * (width > 540 ? 28 : 16));
    PlaceFirstGap();
    const float gap = _gap->Shown() ? FirstGap : 0;
    _first.FitInto((_second.Shown() ? room / 1.1f * 0.6f : room) - gap);
    _second.FitInto((_first.Shown() ? room / 1.1f * 0.5f : room) - gap);
    _summary->size.x = room;
}

// Shrinks the icon and the label alike.
void KivoButton::Part::FitInto(float width) const
{
    const float textWidth = label->Shown() ? label->TextSize().x : 0;
    const float fullWidth = textWidth + (icon->Shown() ? iconSize.x : 0);
    const float scale = fullWidth > width ? std::max(0.f, width / fullWidth) : 1;
    icon->size = iconSize * scale;
    label->maxSize.x = scale < 1 ? std::max(1.f, textWidth * scale) : 0; // 0: unlimited
}

// Widens the gap after the first visible icon or label.
void KivoButton::PlaceFirstGap()
{
    const Ref<Node> contents[]{_first.icon, _first.label, _second.icon, _second.label};
    _gap->Show(std::ranges::count_if(contents, &Node::Shown) > 1);
    _gap->BringToFront();
    if (_gap->Shown())
        _gap->SetIndex((*std::ranges::find_if(contents, &Node::Shown))->Index() + 1);
}

} // namespace sdk
