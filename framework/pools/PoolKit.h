#pragma once

#include "framework/pools/ClassObjectPool.h"
#include "framework/pools/GameObjectPool.h"

namespace game
{

// All object pools: one for C++ objects, and named ones for nodes. Logs an error if a pool name is unknown.
class PoolKit
{
public:
    template <class T> std::unique_ptr<T> SpawnClassObject() { return _classObjectPool.Spawn<T>(); }
    bool RecycleClassObject(std::unique_ptr<PooledObject> object);
    template <class T> void SetCapacityClass(int capacity) { _classObjectPool.SetCapacity<T>(capacity); }
    void OnSpawnClassObject(std::function<void(PooledObject&)> action);
    void OnRecycleClassObject(std::function<void(PooledObject&)> action);
    template <class T> void DestroyClassObjectPool() { _classObjectPool.DestroyClassObjectPool<T>(); }
    void DestroyAllClassObjectPool() { _classObjectPool.Destroy(); }

    // Returns nullptr if the name is already in use.
    GameObjectPool* CreateGameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity = 10,
                                         bool isPreLoad = false);
    void DestroyGameObjectPool(const std::string& poolName);
    Ref<Node> SpawnGameObject(const std::string& poolName, Ref<Node> parent = {},
                              bool worldPositionStays = true);
    bool RecycleGameObject(const std::string& poolName, Ref<Node> instance); // no such pool: destroys it
    void RecycleAllGameObject(const std::string& poolName);
    void OnSpawnGameObject(const std::string& poolName, std::function<void(Ref<Node>)> action);
    void OnRecycleGameObject(const std::string& poolName, std::function<void(Ref<Node>)> action);

    void Destroy(); // all pools

private:
    GameObjectPool* Find(const std::string& poolName) const;

    ClassObjectPool _classObjectPool;
    std::map<std::string, std::unique_ptr<GameObjectPool>> _name2GameObjectPool;
};

} // namespace game
