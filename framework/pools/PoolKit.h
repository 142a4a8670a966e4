#pragma once

#include "framework/pools/ClassObjectPool.h"
#include "framework/pools/GameObjectPool.h"

namespace game
{

// One pool for all plain objects, and pools of nodes by name. A name that has no pool is an error in the log.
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

    // None when there is one of that name.
    GameObjectPool* CreateGameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity = 10,
                                         bool isPreLoad = false);
    void DestroyGameObjectPool(const std::string& poolName);
    Ref<Node> SpawnGameObject(const std::string& poolName, Ref<Node> parent = {},
                              bool worldPositionStays = true);
    bool RecycleGameObject(const std::string& poolName, Ref<Node> instance); // destroys it without a pool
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
