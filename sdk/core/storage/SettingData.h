#pragma once

#include "engine/core/Value.h"
#include "sdk/core/storage/AppProperty.h"
#include <optional>

namespace sdk
{

// A switch or another choice of the player: kept between starts, and followed by whoever shows it. Without a
// key it is a constant. It stands for all setting values: `PersistentSettings`, `SettingBoolData`,
// `ConstantSettingData`.
template <class T> class SettingData
{
public:
    explicit SettingData(T constant) : _value(std::move(constant)) {}
    SettingData(PropertyKey key, T otherwise)
        : _key(std::move(key)), _value(AppProperty::Get(*_key, std::move(otherwise)))
    {
    }

    const T& Get() const { return _value.Get(); }

    void Set(T value)
    {
        if (!_key)
            return;
        AppProperty::Set(*_key, value);
        _value.Set(std::move(value));
    }

    engine::Value<T>& Observe() { return _value; } // Observe().Calls(this, ..): the present value first

private:
    std::optional<PropertyKey> _key;
    engine::Value<T> _value;
};

} // namespace sdk
