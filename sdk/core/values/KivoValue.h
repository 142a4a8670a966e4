#pragma once

#include "engine/assets/Data.h"
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <variant>
#include <vector>

namespace sdk
{

class KivoValue;

using KivoBytes = std::vector<std::uint8_t>;
using KivoList = std::vector<KivoValue>;

// Names and their values, in the order in which they came: {{"level", 3}, {"result", "fail"}}. Equal maps may
// have another order.
class KivoMap
{
public:
    using Entry = std::pair<std::string, KivoValue>;

    KivoMap();
    KivoMap(std::initializer_list<Entry> entries);
    KivoMap(const KivoMap& other);
    KivoMap(KivoMap&& other) noexcept;
    KivoMap& operator=(KivoMap other) noexcept;
    ~KivoMap();

    const KivoValue* Find(std::string_view name) const;       // null when it isn't there
    const KivoValue& operator[](std::string_view name) const; // then it is the null value
    void Set(std::string name, KivoValue value);              // in the place of the old one
    void Remove(std::string_view name);

    size_t Count() const;
    const Entry* begin() const;
    const Entry* end() const;

    friend bool operator==(const KivoMap& a, const KivoMap& b);

private:
    std::vector<Entry> _entries;
};

// The one tree of values: what crosses the channel, the parameters of events, the arguments of SQL, what
// comes with an advertisement, any JSON. A copy is a copy.
//
//     engine::FromJson(text, value), engine::ToJson(value)      also as a member of a record
class KivoValue
{
public:
    KivoValue() = default; // the null value
    template <std::same_as<bool> Bool> KivoValue(Bool value) : _value(value) {}
    template <std::integral Number>
        requires(!std::same_as<Number, bool>)
    KivoValue(Number value) : _value(std::int64_t(value))
    {
    }
    KivoValue(double value) : _value(value) {}
    KivoValue(const char* text) : _value(std::string(text)) {}
    KivoValue(std::string text) : _value(std::move(text)) {}
    KivoValue(KivoBytes bytes) : _value(std::move(bytes)) {}
    KivoValue(KivoList list) : _value(std::move(list)) {}
    KivoValue(KivoMap map) : _value(std::move(map)) {}

    // The content, when it is exactly of that kind: If<std::int64_t>(). Otherwise null.
    template <class Kind> const Kind* If() const { return std::get_if<Kind>(&_value); }
    bool IsNull() const { return If<std::monostate>(); }

    // Converted as far as that makes sense: 7, 7.0 and "7" are one number, True is 1. What doesn't gives
    // `otherwise`; halves go to the even number.
    bool ToBool(bool otherwise = false) const;
    std::int64_t ToInt(std::int64_t otherwise = 0) const;
    double ToReal(double otherwise = 0) const;
    std::string ToText(const std::string& otherwise = "") const; // null and bytes have none; lists are JSON

    const KivoValue& operator[](std::string_view name) const; // of a map; null for anything else
    const KivoList& Items() const;                            // of a list; empty for anything else

    // Kinds are never equal: 1 is not 1.0. But NaN equals NaN.
    friend bool operator==(const KivoValue& a, const KivoValue& b);

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, KivoBytes, KivoList, KivoMap>
        _value;
};

inline std::string ToText(const KivoValue& value)
{
    return value.ToText();
}

// Not for bytes, which have no JSON: they are left out.
void Read(const engine::Data& data, KivoValue& value);
void Write(engine::Data& data, const KivoValue& value);

// A map by itself, also as a member of a record.
void Read(const engine::Data& data, KivoMap& map);
void Write(engine::Data& data, const KivoMap& map);

inline size_t KivoMap::Count() const
{
    return _entries.size();
}
inline const KivoMap::Entry* KivoMap::begin() const
{
    return _entries.data();
}
inline const KivoMap::Entry* KivoMap::end() const
{
    return _entries.data() + _entries.size();
}

} // namespace sdk
