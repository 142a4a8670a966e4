#pragma once

#include "engine/core/Node.h"
#include "framework/core/Names.h"

namespace game
{

// Keeps copies of a node for the next time when one is needed: effects that come and go. The idle ones hang
// below a hidden node and end with the pool; those that are in use stay where they are.
class GameObjectPool
{
public:
    // None without a name or a node to copy.
    static std::unique_ptr<GameObjectPool> CreatePool(const std::string& poolName, Ref<Node> prefab,
                                                      int capacity = 10, bool isPreLoad = false);
    ~GameObjectPool();

    // Shown and at scale 1 below `parent`, or below the scene's root, where it was or where its position
    // puts it there.
    Ref<Node> Spawn(Ref<Node> parent = {}, bool worldPositionStays = true);

    // False when it isn't kept: it is idle already, or there are enough and it was destroyed.
    bool Recycle(Ref<Node> instance);
    void RecycleAll();

    void OnSpawn(std::function<void(Ref<Node>)> action) { _onSpawn = std::move(action); }
    void OnRecycle(std::function<void(Ref<Node>)> action) { _onRecycle = std::move(action); }

private:
    GameObjectPool(const std::string& poolName, Ref<Node> prefab, int capacity);

    int _capacity; // of idle ones
    Ref<Node> _prefab;
    Ref<Node> _root;
    std::vector<Ref<Node>> _idle, _active;
    std::function<void(Ref<Node>)> _onSpawn, _onRecycle;
};

} // namespace game
