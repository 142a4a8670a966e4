#pragma once

#include "engine/tree/Node.h"
#include "framework/core/UsingEngine.h"

namespace game
{

// Object pool for copies of a node, such as short effects. Idle copies are children of a hidden node and are
// destroyed with the pool; copies in use are not.
class GameObjectPool
{
public:
    // Returns nullptr if the name is empty or `prefab` is null. `isPreLoad` fills the pool at once.
    static std::unique_ptr<GameObjectPool> CreatePool(const std::string& poolName, Ref<Node> prefab,
                                                      int capacity = 10, bool isPreLoad = false);
    ~GameObjectPool();

    // Returns a visible copy at scale 1 below `parent`, or below the scene root if that is null. It has the
    // prefab's position and rotation relative to the parent; or, if `worldPositionStays`, it appears on the
    // screen where it was recycled, and a new one where the prefab would be below the root.
    Ref<Node> Spawn(Ref<Node> parent = {}, bool worldPositionStays = true);

    // Returns false if the node is already idle or destroyed, or if it is destroyed since the pool is full.
    bool Recycle(Ref<Node> instance);
    void RecycleAll();

    void OnSpawn(std::function<void(Ref<Node>)> action) { _onSpawn = std::move(action); }
    void OnRecycle(std::function<void(Ref<Node>)> action) { _onRecycle = std::move(action); }

private:
    GameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity);

    int _capacity; // maximum number of idle copies
    Ref<Node> _prefab;
    const Vec2 _position = _prefab->position; // kept, as the prefab may be destroyed before the pool
    const float _rotation = _prefab->rotation, _alpha = _prefab->alpha;
    const bool _mirrored = _prefab->mirrored;
    Ref<Node> _root;
    std::vector<Ref<Node>> _idle, _active;
    std::function<void(Ref<Node>)> _onSpawn, _onRecycle;
};

} // namespace game
