#pragma once

#include "engine/values/TypeNames.h"
#include <concepts>
#include <memory>

namespace engine
{

class Object;

namespace detail
{
struct Life
{
    bool isDestroyed = false; // Destroy was called; the object stays usable until the end of the frame
    bool isGone = false;      // Refs to the object are invalid
};
const std::shared_ptr<Life>& LifeOf(const Object& object);
[[noreturn]] void ThrowGone(std::string_view kind);
} // namespace detail

// A weak pointer to a node, component or service. It converts to false once the object is deleted;
// dereferencing it then throws an exception that names the class.
template <class T> class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& object) : _object(&object), _life(detail::LifeOf(object)) {}
    Ref(T* object) : _object(object), _life(object ? detail::LifeOf(*object) : nullptr) {}

    template <std::derived_from<T> Other>
    Ref(const Ref<Other>& other) : _object(other._object), _life(other._life)
    {
    }

    explicit operator bool() const { return _life && !_life->isGone; }
    T* operator->() const { return &**this; }

    T& operator*() const
    {
        if (!*this)
            detail::ThrowGone(ClassName<T>());
        return *_object;
    }

    // True if null or deleted, or if the object was destroyed and will be deleted at the end of the frame.
    bool IsNullOrDestroyed() const { return !_life || _life->isDestroyed; }

    friend bool operator==(const Ref& a, const Ref& b) { return a._life == b._life; }

private:
    template <class Other> friend class Ref;

    T* _object = nullptr;
    std::shared_ptr<detail::Life> _life;
};

} // namespace engine
