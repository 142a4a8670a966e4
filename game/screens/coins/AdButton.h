#pragma once

#include "framework/core/Names.h"

namespace game
{

// A button that gives something for an advertisement. While there is none to watch it says so and can't be
// pressed, nor while one runs.
class AdButton : public Component
{
public:
    AdButton();

    // Runs after a press, as long as the advertisement. It may outlive the button, and so must not use it.
    std::function<Task()> watch;
    bool isAllowed = true;

private:
    void OnFrame(float) override { Refresh(); }
    void Refresh();

    const Ref<Node> _note = Child("note");
    Task _watching;
};

} // namespace game
