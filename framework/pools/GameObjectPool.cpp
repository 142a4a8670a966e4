/*
 * Pools copies of a prefab node. Idle copies wait under a hidden root node; Spawn moves one to the
 * requested parent and lists it as active, and Recycle moves it back. The capacity limits only the
 * idle copies, as Spawn makes a new one whenever none is idle.
 */
#include "framework/pools/GameObjectPool.h"

#include "engine/tree/Scene.h"
#include "framework/core/LogKit.h"
#include <algorithm>

namespace game
{

std::unique_ptr<GameObjectPool> GameObjectPool::CreatePool(const std::string& poolName, Ref<Node> prefab,
                                                           int capacity, bool isPreLoad)
{
    if (poolName.empty() || !prefab)
    {
        LogKit::E("poolName is null");
        return nullptr;
    }
    std::unique_ptr<GameObjectPool> pool(new GameObjectPool(poolName, prefab, capacity));
    for (int i = 0; isPreLoad && i < capacity; ++i)
        pool->_idle.push_back(prefab->CopyInto(pool->_root));
    return pool;
}

GameObjectPool::GameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity)
    : _capacity(capacity), _prefab(prefab), _root(Scene::Root().Add(poolName + " [Pool]"))
{
    _root->Hide();
}

GameObjectPool::~GameObjectPool()
{
    if (_root)
        _root->Destroy();
}

Ref<Node> GameObjectPool::Spawn(Ref<Node> parent, bool worldPositionStays)
{
    // Idle nodes may have been destroyed in the meantime; without this, Spawn could hand out a
    // dead one.
    std::erase_if(_idle, [](const Ref<Node>& node) { return node.IsNullOrDestroyed(); });
    if (_idle.empty())
        _idle.push_back(_prefab->CopyInto(_root));
    Ref<Node> instance = _idle.back();
    _idle.pop_back();
    _active.push_back(instance);

    if (!parent)
        parent = Scene::Root();
    if (worldPositionStays)
        instance->ReparentInPlace(parent);
    else
    {
        instance->Reparent(parent);
        instance->position = _position;
        instance->rotation = _rotation;
        instance->mirrored = _mirrored;
    }
    // Scale and alpha are reset in both cases, even when the instance keeps its place in the
    // world.
    instance->scale = 1;
    instance->alpha = _alpha;
    instance->Show();
    if (const auto action = _onSpawn) // a copy, as it may replace the callback
        action(instance);
    return instance;
}

bool GameObjectPool::Recycle(Ref<Node> instance)
{
    // Comes before the checks, so that destroyed and rejected instances leave the active list too.
    std::erase(_active, instance);
    // A node recycled twice must not be in _idle twice, or two callers of Spawn would get the same
    // one.
    if (instance.IsNullOrDestroyed() || std::ranges::count(_idle, instance))
        return false;
    // With a capacity of 2 and two idle nodes, a third is destroyed, and the callback is not
    // called.
    if (int(_idle.size()) >= _capacity)
    {
        instance->Destroy();
        return false;
    }
    if (const auto action = _onRecycle)
        action(instance);
    _idle.push_back(instance);
    instance->ReparentInPlace(_root);
    return true;
}

void GameObjectPool::RecycleAll()
{
    // Recycle erases from _active, so the loop runs over the list that was moved out of it.
    for (const Ref<Node>& instance : std::exchange(_active, {}))
        Recycle(instance);
}

} // namespace game
