#pragma once

#include "engine/tree/Scene.h"
#include "framework/core/UsingEngine.h"

namespace game
{

// Base class of components that exist at most once in the scene. A second instance destroys its own node.
template <class T> class MonoSingleton : public Component
{
public:
    // If no template has created the component yet, adds it on a new node below the scene root.
    static Ref<T> Instance()
    {
        if (_instance.IsNullOrDestroyed())
            Scene::Root().Add(std::string(ClassName<T>()))->template Add<T>();
        return static_cast<T*>(&*_instance);
    }

protected:
    MonoSingleton()
    {
        if (_instance.IsNullOrDestroyed())
            _instance = this;
        else
            node.Destroy();
    }

private:
    static inline Ref<MonoSingleton> _instance;
};

} // namespace game
