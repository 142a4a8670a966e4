#pragma once

#include "framework/core/Names.h"

namespace game
{

// Tells that its node has been hidden or has ended.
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
