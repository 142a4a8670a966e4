#pragma once

#include "sdk/uikit/KivoApp.h"

namespace sdk
{

// Sets the text of its node to the app's translation of the setting "key", once, when it is created. If there
// is none, the text of the template stays.
class KivoText : public Component
{
public:
    KivoText()
    {
        const std::string key = Setting("key", ""), text = KivoApp::GetText(key);
        if (text != key || node.text.empty())
            node.text = text;
    }
};

} // namespace sdk
