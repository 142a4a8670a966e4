#pragma once

#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/storage/AppProperty.h"
#include <map>
#include <memory>
#include <optional>

namespace sdk
{

// A setting that is stored in AppProperty and can be observed. All instances with the same key share one
// value. Without a key it is a constant, and Set has no effect.
template <class T> class SettingData
{
public:
    explicit SettingData(T constant) : _value(std::make_shared<engine::Value<T>>(std::move(constant))) {}
    SettingData(PropertyKey key, T defaultValue)
        : _key(std::move(key)), _value(Shared(_key->Key(), AppProperty::Get(*_key, std::move(defaultValue))))
    {
    }

    const T& Get() const { return _value->Get(); }

    void Set(T value)
    {
        if (!_key)
            return;
        AppProperty::Set(*_key, value);
        _value->Set(std::move(value));
    }

    engine::Value<T>& Observe() { return *_value; } // Connect(..) starts with the current value

private:
    struct Values : std::map<std::string, std::weak_ptr<engine::Value<T>>>
    {
    };

    static std::shared_ptr<engine::Value<T>> Shared(const std::string& key, T now)
    {
        std::weak_ptr<engine::Value<T>>& known = engine::The<Values>()[key];
        auto value = known.lock();
        if (!value)
            known = value = std::make_shared<engine::Value<T>>(std::move(now));
        return value;
    }

    std::optional<PropertyKey> _key;
    std::shared_ptr<engine::Value<T>> _value; // shared by all instances with the same key
};

} // namespace sdk
