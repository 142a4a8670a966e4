#include "framework/pools/PoolKit.h"

#include "framework/core/LogKit.h"

namespace game
{

bool PoolKit::RecycleClassObject(std::unique_ptr<PooledObject> object)
{
    return _classObjectPool.Recycle(std::move(object));
}
void PoolKit::OnSpawnClassObject(std::function<void(PooledObject&)> action)
{
    _classObjectPool.OnSpawn(std::move(action));
}
void PoolKit::OnRecycleClassObject(std::function<void(PooledObject&)> action)
{
    _classObjectPool.OnRecycle(std::move(action));
}

GameObjectPool* PoolKit::Find(const std::string& poolName) const
{
    auto found = _name2GameObjectPool.find(poolName);
    if (found != _name2GameObjectPool.end())
        return found->second.get();
    LogKit::E("不存在对象池: " + poolName);
    return nullptr;
}

GameObjectPool* PoolKit::CreateGameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity,
                                              bool isPreLoad)
{
    if (_name2GameObjectPool.contains(poolName))
    {
        LogKit::E("已存在对象池: " + poolName);
        return nullptr;
    }
    auto pool = GameObjectPool::CreatePool(poolName, prefab, capacity, isPreLoad);
    return pool ? (_name2GameObjectPool[poolName] = std::move(pool)).get() : nullptr;
}

void PoolKit::DestroyGameObjectPool(const std::string& poolName)
{
    if (Find(poolName))
        _name2GameObjectPool.erase(poolName);
}

Ref<Node> PoolKit::SpawnGameObject(const std::string& poolName, Ref<Node> parent, bool worldPositionStays)
{
    GameObjectPool* pool = Find(poolName);
    return pool ? pool->Spawn(parent, worldPositionStays) : nullptr;
}

bool PoolKit::RecycleGameObject(const std::string& poolName, Ref<Node> instance)
{
    if (GameObjectPool* pool = Find(poolName))
        return pool->Recycle(instance);
    if (instance)
        instance->Destroy();
    return false;
}

void PoolKit::RecycleAllGameObject(const std::string& poolName)
{
    if (GameObjectPool* pool = Find(poolName))
        pool->RecycleAll();
}

void PoolKit::OnSpawnGameObject(const std::string& poolName, std::function<void(Ref<Node>)> action)
{
    if (GameObjectPool* pool = Find(poolName))
        pool->OnSpawn(std::move(action));
}

void PoolKit::OnRecycleGameObject(const std::string& poolName, std::function<void(Ref<Node>)> action)
{
    if (GameObjectPool* pool = Find(poolName))
        pool->OnRecycle(std::move(action));
}

void PoolKit::Destroy()
{
    _classObjectPool.Destroy();
    _name2GameObjectPool.clear();
}

} // namespace game
