#pragma once

#include "engine/core/Future.h"
#include "engine/core/Service.h"
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <unordered_map>

namespace sdk
{

// Thread-safe cache that evicts the least recently used value. The functions that it is given must not use it
// (deadlock), except for `load`.
template <class Key, class Value> class LruCache : public engine::Service
{
public:
    using Removed = std::function<void(const Key&, const Value&)>;

    explicit LruCache(int capacity, Removed onRemove = {})
        : _capacity(size_t(capacity)), _onRemove(std::move(onRemove))
    {
        if (capacity <= 0)
            throw std::invalid_argument("Capacity must be greater than 0");
    }

    // Replacing the value of a key doesn't call `onRemove`.
    void Set(const Key& key, Value value)
    {
        std::lock_guard lock(_mutex);
        if (auto known = _places.find(key); known != _places.end())
            Drop(known->second, false);
        Insert(key, std::move(value));
    }

    std::optional<Value> TryGet(const Key& key)
    {
        std::lock_guard lock(_mutex);
        auto known = _places.find(key);
        if (known == _places.end())
            return {};
        _entries.splice(_entries.begin(), _entries, known->second);
        return known->second->second;
    }

    // Returns the value. If the key is missing, adds what `make` returns.
    Value GetOrAdd(const Key& key, const std::function<Value(const Key&)>& make)
    {
        std::lock_guard lock(_mutex);
        if (auto known = _places.find(key); known != _places.end())
            return known->second->second;
        return Insert(key, make(key));
    }

    // The same with a task. Main thread only.
    engine::Future<Value> GetOrLoad(Key key, std::function<engine::Future<Value>(Key)> load)
    {
        if (std::optional<Value> known = TryGet(key))
            co_return *known;
        const Value loaded = co_await load(key);
        Set(key, loaded);
        co_return loaded;
    }

    bool Remove(const Key& key)
    {
        std::lock_guard lock(_mutex);
        auto known = _places.find(key);
        if (known == _places.end())
            return false;
        Drop(known->second, true);
        return true;
    }

    void Clear()
    {
        std::lock_guard lock(_mutex);
        while (!_entries.empty())
            Drop(_entries.begin(), true);
    }

    size_t Count() const
    {
        std::lock_guard lock(_mutex);
        return _entries.size();
    }

private:
    using Entries = std::list<std::pair<Key, Value>>; // most recently used first

    Value Insert(const Key& key, Value value)
    {
        while (_places.size() >= _capacity)
            Drop(std::prev(_entries.end()), true);
        _entries.emplace_front(key, value);
        _places[key] = _entries.begin();
        return value;
    }

    void Drop(typename Entries::iterator place, bool tells)
    {
        const auto [key, value] = std::move(*place);
        _places.erase(key);
        _entries.erase(place);
        if (tells && _onRemove)
            _onRemove(key, value);
    }

    const size_t _capacity;
    const Removed _onRemove;
    mutable std::mutex _mutex;
    Entries _entries;
    std::unordered_map<Key, typename Entries::iterator> _places;
};

} // namespace sdk
