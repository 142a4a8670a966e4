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

void EndServices()
{
    std::lock_guard lock(mutex);
    while (!ends.empty())
    {
        auto end = std::move(ends.back());
        ends.pop_back();
        end();
    }
}

} // namespace engine
