/*
 * Creates a dialog from a template, fills it from DialogProps and turns clicks into a
 * DialogResult. Show picks the parent and runs Fill on the new component. Fill connects the
 * buttons, the close button and the back key to the one future Answer, and OnResize to screen
 * changes. Destroying the dialog answers Ignore, so a waiting caller goes on in that case, too.
 */
#include "sdk/uikit/dialogs/DialogView.h"

#include "engine/host/Device.h"
#include "sdk/uikit/dialogs/KivoUIRoot.h"
#include "sdk/uikit/measures/UIUtils.h"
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
        // Captures Answer by copy and the result by value, so the listener needs nothing of Fill's
        // locals.
        AddButtonListener(button, this, [answer = Answer, result] { answer(result); });
    };
    auto add = [&](const char* name, KivoButtonProps button, const char* style, DialogResult result) {
        // An empty actionKey means that the caller wants no such button, so none is created.
        if (button.actionKey.empty())
            return;
        if (button.styleCode.empty())
            button.styleCode = style;
        Ref<Node> made = KivoButton::Create(buttons, button)->node;
        made->name = name;
        // The flag becomes a weight of 1 or 0: two buttons in a row share the free width evenly.
        made->grow = props.ButtonsInRow;
        answerOnClick(made, result);
    };
    add("btn_positive", props.Positive, "Default:Primary", DialogResult::Positive);
    add("btn_negative", props.Negative, "Default:Secondary", DialogResult::Negative);

    // With one button or none, the dialog gets 24 units more space at the bottom.
    if (buttons->Children().size() < 2)
        node.layout.padding.bottom += 24;

    answerOnClick(_close, DialogResult::Ignore);
    _close->Show(props.CanClose);
    node.backKey.Connect(this, [this] {
        // Asks the node and not `props`, which is a reference that may be gone when the key is
        // pressed. A hidden close button thus disables the back key as well.
        if (_close->Shown())
            Answer(DialogResult::Ignore);
    });
    engine::ThisDevice().resized.Connect(this, &DialogView::OnResize); // also if the dialog keeps its size
}

// Centers the dialog in the safe area above a free strip, and scales it down if it is larger.
void DialogView::OnResize()
{
    constexpr float Strip = 156;
    constexpr Vec2 Margins{96, 128 + Strip};
    const Vec2 canvas = engine::ThisDevice().CanvasSize(), size = node.Area().Size();
    const engine::Anchor safe = UIUtils::BuildSafeArea();
    // For a canvas of 1080x2340 that is safe throughout, a dialog of 1000x1500 gets min(1,
    // 984/1000, 2056/1500) = 0.984. The 1 keeps small dialogs from growing.
    node.scale = std::min({1.f, (canvas.x * (safe.max.x - safe.min.x) - Margins.x) / size.x,
                           (canvas.y * (safe.max.y - safe.min.y) - Margins.y) / size.y});
    // With safe bounds 0 and 1 the first term is zero and the dialog moves up by 78, half the
    // strip.
    node.position.y = (canvas.y * (safe.min.y + safe.max.y - 1) + Strip) / 2;
}

} // namespace sdk
