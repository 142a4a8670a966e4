#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <typeindex>
#include <vector>

namespace game
{

// Base class of objects that a ClassObjectPool can hold.
struct PooledObject
{
    virtual ~PooledObject() = default;
};

// Object pool for C++ objects of any class derived from PooledObject. Objects are not reset when they are
// recycled. Thread-safe.
class ClassObjectPool
{
public:
    explicit ClassObjectPool(int defaultCapacity = 50) : _defaultCapacity(defaultCapacity) {}

    template <class T> std::unique_ptr<T> Spawn();

    // Returns false and deletes the object if its class was never spawned or has reached its capacity.
    bool Recycle(std::unique_ptr<PooledObject> object);

    template <class T> void SetCapacity(int count); // maximum number of idle objects

    // Set the callback for all spawned or recycled objects, whatever their class. It may use the pool.
    void OnSpawn(std::function<void(PooledObject&)> action);
    void OnRecycle(std::function<void(PooledObject&)> action);

    template <class T> void DestroyClassObjectPool();
    void Destroy(); // deletes all idle objects and resets the capacities

private:
    std::recursive_mutex _mutex;
    std::map<std::type_index, int> _type2Capacity;
    std::map<std::type_index, std::vector<std::unique_ptr<PooledObject>>> _idle; // for each spawned class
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
    if (const auto action = _onSpawn) // a copy, as it may replace the callback
        action(*object);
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
