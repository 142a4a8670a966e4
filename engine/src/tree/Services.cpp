#include "tree/Services.h"
#include "engine/tree/Service.h"
#include <mutex>

namespace engine
{

static std::recursive_mutex mutex; // recursive: a service may use another in its constructor
static std::vector<std::function<void()>> ends;

void detail::MakeOnce(const std::function<void()>& make)
{
    std::lock_guard lock(mutex);
    make();
}

void AtSceneEnd(std::function<void()> action)
{
    std::lock_guard lock(mutex);
    ends.push_back(std::move(action));
}

static std::function<void()> TakeNewestEnd()
{
    std::lock_guard lock(mutex);
    if (ends.empty())
        return {};
    auto end = std::move(ends.back());
    ends.pop_back();
    return end;
}

// Doesn't hold the lock: a service may wait for its thread, which may use another service.
void EndServices()
{
    while (auto end = TakeNewestEnd())
        end();
}

} // namespace engine
