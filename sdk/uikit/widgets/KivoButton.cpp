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
    ShowSprite(Child("leading_icon"), props.leadingPath);
    ShowText(_action, props.actionKey);
    ShowSprite(Child("trailing_icon"), props.trailingPath);
    ShowText(_info, props.infoKey);
    ShowText(Child("txt_summary"), props.summaryKey);
    DistributeWidth();
}

// The labels share the width that the icons leave. The second one gets what it needs, up to 45%.
void KivoButton::DistributeWidth()
{
    constexpr float MaxInfoPart = 0.45f;
    const engine::Edges& padding = node.layout.padding;
    float room = node.Area().Size().x - padding.left - padding.right + _parts->layout.spacing;
    for (const Ref<Node>& part : _parts->Children())
        if (part->Shown())
            room -= _parts->layout.spacing + (part->text.empty() ? part->size.x : 0);
    _info->maxSize.x = _action->Shown() ? room * MaxInfoPart : room;
    _action->maxSize.x = _info->Shown() ? room - std::min(_info->TextSize().x, _info->maxSize.x) : room;
}

} // namespace sdk
