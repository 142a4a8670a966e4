#include "sdk/debug/panel/VDialog.h"

#include "engine/host/Device.h"
#include "engine/ui/Scroll.h"
#include "sdk/core/values/KivoValue.h"

namespace sdk
{

void VDialog::OnStart()
{
    AddButtonListener(Child("btn_ok"), this, [this] { Answer(true); });
    for (const char* name : {"btn_cancel", "btn_close"})
        AddButtonListener(Child(name), this, [this] { Answer(false); });
    node.backKey.Connect(this, [this] { Answer(false); });
}

void VDialog::Answer(bool isOk)
{
    node.Hide();
    _answer(isOk);
}

Future<bool> VDialog::Show(const std::string& title, const std::string& content, const std::string& okLabel,
                           const std::optional<std::string>& cancelLabel)
{
    _answer(false);
    Child("txt_title")->text = title;
    Child("txt_content")->text = content;
    Child("btn_ok")->text = okLabel.empty() ? "OK" : okLabel;
    Child("btn_cancel")->text = cancelLabel.value_or("");
    Child("btn_cancel")->Show(cancelLabel.has_value());
    Child<engine::Scroll>("text")->offset = 0;
    node.Show();
    return _answer = Future<bool>();
}

// Pretty-prints a JSON object or list. Any other text stays as it is, like the version "1.10".
static std::string PrettyPrinted(const std::string& text)
{
    KivoValue value;
    const bool hasParts = engine::FromJson(text, value) && (value.If<KivoMap>() || value.If<KivoList>());
    return hasParts ? engine::ToJson(value, true) : text;
}

Task VDialog::ShowDetails(std::string title, std::string shown, std::string copied)
{
    if (co_await Show(title, PrettyPrinted(shown), "复制到剪贴板", "关闭"))
        engine::ThisDevice().CopyText(copied);
}

} // namespace sdk
