#pragma once

#include "sdk/uikit/KivoApp.h"

namespace sdk
{

// Sets the text of its node to the app's translation of the setting "key", once, when it is created.
class KivoText : public Component
{
public:
    KivoText() { node.text = KivoApp::GetText(Setting("key", "")); }
};

} // namespace sdk
