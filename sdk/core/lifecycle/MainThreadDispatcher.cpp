#include "sdk/core/lifecycle/MainThreadDispatcher.h"

namespace sdk
{

void SwitchToMainThreadIfNeeded(std::function<void()> action)
{
    if (engine::IsOnMainThread())
        action();
    else
        engine::PostToMain(std::move(action));
}

} // namespace sdk
