/*
 * Takes objects back into idle lists, one for each class. Spawn creates the list of a class, and
 * Recycle refuses a class without one. After Destroy, objects still in use are therefore deleted
 * on their return, unless their class has been spawned again.
 */
#include "framework/pools/ClassObjectPool.h"

#include "framework/core/LogKit.h"

namespace game
{

bool ClassObjectPool::Recycle(std::unique_ptr<PooledObject> object)
{
    if (!object)
    {
        LogKit::E("回收的对象为空");
        return false;
    }
    // Through a reference to a polymorphic base, typeid gives the object's real class, the same
    // key that Spawn<T> uses.
    const PooledObject& returned = *object;
    const std::type_index type = typeid(returned);
    std::scoped_lock lock(_mutex);
    auto idle = _idle.find(type);
    if (idle == _idle.end())
        return false;
    auto own = _type2Capacity.find(type);
    const int capacity = own == _type2Capacity.end() ? _defaultCapacity : own->second;
    // Checked before the callback, which therefore does not run for rejected objects.
    if (int(idle->second.size()) >= capacity)
        return false;
    if (const auto action = _onRecycle) // a copy, as it may replace the callback
        action(*object);
    _idle[type].push_back(std::move(object)); // not `idle`, which the callback may have deleted
    return true;
}

void ClassObjectPool::OnSpawn(std::function<void(PooledObject&)> action)
{
    std::scoped_lock lock(_mutex);
    _onSpawn = std::move(action);
}

void ClassObjectPool::OnRecycle(std::function<void(PooledObject&)> action)
{
    std::scoped_lock lock(_mutex);
    _onRecycle = std::move(action);
}

void ClassObjectPool::Destroy()
{
    std::scoped_lock lock(_mutex);
    _idle.clear();
    _type2Capacity.clear();
}

} // namespace game
