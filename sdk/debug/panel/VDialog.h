#pragma once

#include "sdk/uikit/UsingEngine.h"
#include <optional>

namespace sdk
{

// A dialog over the debug panel, for a text that is too long for a row. Its template is ui/debug_dialog.
class VDialog : public Component
{
public:
    // Completes with true for OK, and with false for Cancel, the close button or the next call of Show, and
    // when the panel closes. Without a cancelLabel there is no Cancel button.
    Future<bool> Show(const std::string& title, const std::string& content, const std::string& okLabel = "OK",
                      const std::optional<std::string>& cancelLabel = "Cancel");

    // Shows a text with a button that copies it. If it contains secrets, pass a masked version as `shown`.
    Task ShowDetails(std::string title, std::string shown, std::string copied);

private:
    void OnStart() override;
    void OnDestroy() override { _answer(false); }
    void Answer(bool isOk);

    Future<bool> _answer;
};

} // namespace sdk
