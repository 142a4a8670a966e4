#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Calls OnDestroyed when its node is hidden or destroyed. Not used yet.
class DisposeListener : public Component
{
public:
    std::function<void()> OnDestroyed;

private:
    void OnHide() override
    {
        if (OnDestroyed)
            OnDestroyed();
    }
};

} // namespace game
