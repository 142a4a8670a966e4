#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// A button that starts a rewarded ad. Disabled while an ad is running or, with a note, none is available.
class AdButton : public Component
{
public:
    AdButton();

    // Started by a tap; runs until the ad has closed. It may outlive the button, so it must not use it.
    std::function<Task()> watch;
    bool isAllowed = true;

private:
    void OnFrame(float) override { Refresh(); }
    void Refresh();

    const Ref<Node> _note = Child("note");
    Task _watching;
};

} // namespace game
