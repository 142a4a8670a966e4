#pragma once

#include "sdk/uikit/widgets/KivoButton.h"

namespace sdk
{

enum class DialogResult { Positive, Negative, Ignore }; // Ignore: closed without an answer

// Texts can be translation keys. Elements without a text or sprite are hidden.
struct DialogProps
{
    // nullptr: above all screens, which are dimmed and take no presses, see KivoUIRoot. Any other parent stays
    // as it is. For right-to-left languages, it needs a ReverseRoot, as screens have.
    Ref<Node> Parent = {};
    std::string Path = "dialog/kivo_dialog"; // see KivoAssetManager; a custom one can extend it with "use"
    std::string Title, SubTitle, Summary;
    std::string Illustration;           // a sprite
    KivoButtonProps Positive, Negative; // default styles: "Default:Primary", "Default:Secondary"
    bool ButtonsInRow = false;          // buttons side by side, if both are short in all languages
    bool CanClose = true;               // with the close button and the back key: answers Ignore
};

// A dialog with up to two buttons. Most apps show it with PopupDelegate, which closes it after the answer:
//     if (co_await PopupUtils::Popups().ShowDialog({..}) == DialogResult::Positive)
// After Show it stays open until the caller destroys it, even if the screen of the caller has closed meanwhile.
class DialogView : public KivoUIBase
{
public:
    static Ref<DialogView> Show(const DialogProps& props); // nullptr if there is no such template

    const Future<DialogResult> Answer; // completes with the first button that is clicked

private:
    void Fill(const DialogProps& props);
    void OnResize() override;
    void OnDestroy() override { Answer(DialogResult::Ignore); }

    const Ref<Node> _close = Child("btn_close");
};

} // namespace sdk
