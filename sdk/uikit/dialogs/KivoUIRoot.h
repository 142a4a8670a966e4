#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

// Where popups stand that belong to no screen: above all of them, over dark water, until the last has gone.
class KivoUIRoot : public Component
{
public:
    static Ref<Node> PopUpNode();

private:
    void OnFrame(float) override;

    const Ref<Node> _popUps = Child("popups");
};

} // namespace sdk
