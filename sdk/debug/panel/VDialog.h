#pragma once

#include "sdk/uikit/Names.h"
#include <optional>

namespace sdk
{

// Lies over a developers' panel, with a text that is too long for a row. Its template is ui/debug_dialog.
class VDialog : public Component
{
public:
    // True: OK. False: Cancel, the cross, or another dialog. Without a label there is no Cancel.
    Later<bool> Show(const std::string& title, const std::string& content, const std::string& okLabel = "OK",
                     const std::optional<std::string>& cancelLabel = "Cancel");

    // Its OK copies the text. What may not be seen is shown in another form.
    Task ShowDetails(std::string title, std::string shown, std::string copied);

private:
    void OnStart() override;
    void Answer(bool isOk);

    Later<bool> _answer;
};

} // namespace sdk
