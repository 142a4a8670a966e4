#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <typeindex>
#include <vector>

namespace game
{

// The base of objects that a ClassObjectPool can keep.
struct PooledObject
{
    virtual ~PooledObject() = default;
};

// Keeps objects to be used again, as they were left. Usable from any thread.
class ClassObjectPool
{
public:
    explicit ClassObjectPool(int defaultCapacity = 50) : _defaultCapacity(defaultCapacity) {}

    template <class T> std::unique_ptr<T> Spawn();

    // False when it isn't kept: there are enough of its class, or none was ever spawned.
    bool Recycle(std::unique_ptr<PooledObject> object);

    template <class T> void SetCapacity(int count); // how many idle ones are kept

    // For objects of all classes. May use the pool.
    void OnSpawn(std::function<void(PooledObject&)> action);
    void OnRecycle(std::function<void(PooledObject&)> action);

    template <class T> void DestroyClassObjectPool();
    void Destroy(); // the idle ones of all classes, and their capacities

private:
    std::recursive_mutex _mutex;
    std::map<std::type_index, int> _type2Capacity;
    std::map<std::type_index, std::vector<std::unique_ptr<PooledObject>>> _idle; // of each class ever spawned
    int _defaultCapacity;
    std::function<void(PooledObject&)> _onSpawn, _onRecycle;
};

template <class T> std::unique_ptr<T> ClassObjectPool::Spawn()
{
    std::scoped_lock lock(_mutex);
    auto& idle = _idle[typeid(T)];
    if (idle.empty())
        idle.push_back(std::make_unique<T>());
    std::unique_ptr<T> object(static_cast<T*>(idle.back().release()));
    idle.pop_back();
    if (_onSpawn)
        _onSpawn(*object);
    return object;
}

template <class T> void ClassObjectPool::SetCapacity(int count)
{
    std::scoped_lock lock(_mutex);
    _type2Capacity[typeid(T)] = count;
}

template <class T> void ClassObjectPool::DestroyClassObjectPool()
{
    std::scoped_lock lock(_mutex);
    _idle.erase(typeid(T));
}

} // namespace game
