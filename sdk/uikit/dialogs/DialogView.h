#pragma once

#include "sdk/uikit/widgets/KivoButton.h"

namespace sdk
{

// `AlertDialogResult` and `StandardDialogResult`, whose "Secondary" is Negative.
enum class DialogResult { Positive, Negative, Ignore }; // Ignore: closed without an answer

// Texts can be keys; what is left empty isn't there.
struct DialogProps
{
    Ref<Node> Parent = {};                   // null: above all screens, see KivoUIRoot
    std::string Path = "dialog/kivo_dialog"; // of the template, which may `use` that one
    std::string Title, SubTitle, Summary;
    std::string Illustration;           // a sprite
    KivoButtonProps Positive, Negative; // the second is "Default:Secondary", where it says nothing else
    bool StandsInRow = false;           // the buttons, where both are short in all languages
    bool CanClose = true;               // by the cross and the back key, without an answer
};

// Asks the player one thing, and stays until whoever asked takes it away:
//     Ref<DialogView> dialog = DialogView::Show({..});
//     if (co_await dialog->Answer == DialogResult::Positive)
//         ..
//     dialog->node.Destroy();
class DialogView : public KivoUIBase
{
public:
    static Ref<DialogView> Show(const DialogProps& props);

    const Later<DialogResult> Answer; // the first press

private:
    void Fill(const DialogProps& props);
    void OnResize() override;
    void OnDestroy() override { Answer(DialogResult::Ignore); }
};

} // namespace sdk
