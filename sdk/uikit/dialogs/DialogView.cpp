#include "sdk/uikit/dialogs/DialogView.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "sdk/uikit/dialogs/KivoUIRoot.h"
#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

Ref<DialogView> DialogView::Show(const DialogProps& props)
{
    return KivoAssetManager::GetComponent<DialogView>(props.Path,
                                                      props.Parent ? props.Parent : KivoUIRoot::PopUpNode(),
                                                      [&](DialogView& dialog) { dialog.Fill(props); });
}

void DialogView::Fill(const DialogProps& props)
{
    ShowSprite(Child("illustration"), props.Illustration);
    ShowText(Child("txt_title"), props.Title);
    ShowText(Child("txt_subtitle"), props.SubTitle);
    ShowText(Child("txt_summary"), props.Summary);

    Ref<Node> buttons = Child("buttons");
    if (props.ButtonsInRow)
        buttons->layout.kind = engine::Layout::Row;
    auto answerOnClick = [this](Ref<Node> button, DialogResult result) {
        AddButtonListener(button, this, [answer = Answer, result] { answer(result); });
    };
    auto add = [&](const char* name, KivoButtonProps button, const char* style, DialogResult result) {
        if (button.actionKey.empty())
            return;
        if (button.styleCode.empty())
            button.styleCode = style;
        Ref<Node> made = KivoButton::Create(buttons, button)->node;
        made->name = name;
        made->grow = props.ButtonsInRow;
        answerOnClick(made, result);
    };
    add("btn_positive", props.Positive, "Default:Primary", DialogResult::Positive);
    add("btn_negative", props.Negative, "Default:Secondary", DialogResult::Negative);

    answerOnClick(_close, DialogResult::Ignore);
    _close->Show(props.CanClose);
    if (props.CanClose)
        engine::Scene::BackKey().Connect(this, &DialogView::OnBackKey);
}

// Ignores the key while the close button is covered, as by another dialog: then the key is for that one.
void DialogView::OnBackKey()
{
    if (engine::Scene::HitTest(_close->ToWorld(_close->Area().Center())) == _close)
        Answer(DialogResult::Ignore);
}

// Scales the dialog down if it is larger than the screen.
void DialogView::OnResize()
{
    constexpr Vec2 Margins{96, 284};
    const Vec2 available = engine::ThisDevice().CanvasSize() - Margins, size = node.Area().Size();
    node.scale = std::min({1.f, available.x / size.x, available.y / size.y});
}

} // namespace sdk
