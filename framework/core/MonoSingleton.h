#pragma once

#include "engine/core/Scene.h"
#include "framework/core/Names.h"

namespace game
{

// A component of which the scene has one. A second one takes its node away with it.
template <class T> class MonoSingleton : public Component
{
public:
    // Made on a node of its own when a template has not brought it.
    static Ref<T> Instance()
    {
        if (_instance.Ending())
            Scene::Root().Add(std::string(detail::ClassName<T>()))->template Add<T>();
        return static_cast<T*>(&*_instance);
    }

protected:
    MonoSingleton()
    {
        if (_instance.Ending())
            _instance = this;
        else
            node.Destroy();
    }

private:
    static inline Ref<MonoSingleton> _instance;
};

} // namespace game
