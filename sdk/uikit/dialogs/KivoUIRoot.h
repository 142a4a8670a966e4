#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Parent node for popups that belong to no screen. It covers all screens, and dims and blocks everything but
// the top popup. It is destroyed with the last popup.
class KivoUIRoot : public Component
{
public:
    KivoUIRoot();
    static Ref<Node> PopUpNode();

private:
    void OnFrame(float) override;

    const Ref<Node> _mask = Child("img_mask");
};

} // namespace sdk
