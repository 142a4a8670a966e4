#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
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
    using RemoveCallback = std::function<void(const Key&, const Value&)>;

    explicit LruCache(int capacity, RemoveCallback onRemove = {})
        : _capacity(size_t(capacity)), _onRemove(std::move(onRemove))
    {
        if (capacity <= 0)
            throw std::invalid_argument("Capacity must be greater than 0");
    }

    // Replacing the value of a key doesn't call `onRemove`.
    void Set(const Key& key, Value value)
    {
        std::lock_guard lock(_mutex);
        if (auto known = _index.find(key); known != _index.end())
            Drop(known->second, false);
        Insert(key, std::move(value));
    }

    std::optional<Value> TryGet(const Key& key)
    {
        std::lock_guard lock(_mutex);
        auto known = _index.find(key);
        if (known == _index.end())
            return {};
        _entries.splice(_entries.begin(), _entries, known->second);
        return known->second->second;
    }

    // Returns the value. If the key is missing, adds what `make` returns. Not counted as a use.
    Value GetOrAdd(const Key& key, const std::function<Value(const Key&)>& make)
    {
        std::lock_guard lock(_mutex);
        if (auto known = _index.find(key); known != _index.end())
            return known->second->second;
        return Insert(key, make(key));
    }

    // The same with a task. Main thread only. Concurrent calls for a missing key each load it.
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
        auto known = _index.find(key);
        if (known == _index.end())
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
        while (_index.size() >= _capacity)
            Drop(std::prev(_entries.end()), true);
        _entries.emplace_front(key, value);
        _index[key] = _entries.begin();
        return value;
    }

    void Drop(typename Entries::iterator entry, bool notifies)
    {
        const auto [key, value] = std::move(*entry);
        _index.erase(key);
        _entries.erase(entry);
        if (notifies && _onRemove)
            _onRemove(key, value);
    }

    const size_t _capacity;
    const RemoveCallback _onRemove;
    mutable std::mutex _mutex;
    Entries _entries;
    std::unordered_map<Key, typename Entries::iterator> _index;
};

} // namespace sdk
