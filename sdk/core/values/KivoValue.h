#pragma once

#include "engine/assets/Data.h"
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <variant>
#include <vector>

namespace sdk
{

class KivoValue;

using KivoBytes = std::vector<std::uint8_t>;
using KivoList = std::vector<KivoValue>;

// Names and values, in insertion order: {{"level", 3}, {"result", "fail"}}. Comparison ignores the order.
class KivoMap
{
public:
    using Entry = std::pair<std::string, KivoValue>;

    KivoMap();
    KivoMap(std::initializer_list<Entry> entries);
    explicit KivoMap(std::vector<Entry> entries); // of equal names, the last one stays
    KivoMap(const KivoMap& other);
    KivoMap(KivoMap&& other) noexcept;
    KivoMap& operator=(KivoMap other) noexcept;
    ~KivoMap();

    const KivoValue* Find(std::string_view name) const;       // nullptr if missing
    const KivoValue& operator[](std::string_view name) const; // the null value if missing
    void Set(std::string name, KivoValue value);              // an existing value keeps its position
    void Remove(std::string_view name);
    KivoMap WithoutNulls() const;

    size_t Count() const;
    const Entry* begin() const;
    const Entry* end() const;

    friend bool operator==(const KivoMap& a, const KivoMap& b);

private:
    std::vector<Entry> _entries;
};

// A value of any JSON type, or bytes. Used for payloads of the channel, parameters of events, SQL arguments,
// ad data and any other JSON. Copies are deep. Works with engine::FromJson and engine::ToJson, also as a
// member of a record.
class KivoValue
{
public:
    KivoValue() = default; // the null value
    template <std::same_as<bool> Bool> KivoValue(Bool value) : _value(value) {}
    template <std::integral Number>
        requires(!std::same_as<Number, bool>)
    KivoValue(Number value) // a text if the number doesn't fit
    {
        if (std::in_range<std::int64_t>(value))
            _value = std::int64_t(value);
        else
            _value = std::to_string(value);
    }
    KivoValue(double value) : _value(value) {}
    KivoValue(const char* text) : _value(std::string(text)) {}
    KivoValue(std::string text) : _value(std::move(text)) {}
    KivoValue(KivoBytes bytes) : _value(std::move(bytes)) {}
    KivoValue(KivoList list) : _value(std::move(list)) {}
    KivoValue(KivoMap map) : _value(std::move(map)) {}

    // Returns the content if it has exactly this type, otherwise nullptr: If<std::int64_t>().
    template <class Kind> const Kind* If() const { return std::get_if<Kind>(&_value); }
    bool IsNull() const { return If<std::monostate>(); }

    // Convert the value where possible: 7, 7.0 and "7" are the same number, true is 1. Otherwise return
    // `defaultValue`. ToInt rounds half to even.
    bool ToBool(bool defaultValue = false) const;
    std::int64_t ToInt(std::int64_t defaultValue = 0) const;
    double ToDouble(double defaultValue = 0) const;
    std::string ToText(const std::string& defaultValue = "") const; // JSON for lists and maps; none for bytes

    const KivoValue& operator[](std::string_view name) const; // member of a map; null if missing or no map
    const KivoList& Items() const;                            // items of a list; empty if this is no list

    // Values of different types are never equal: 1 is not 1.0. NaN equals NaN.
    friend bool operator==(const KivoValue& a, const KivoValue& b);

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, KivoBytes, KivoList, KivoMap>
        _value;
};

inline std::string ToText(const KivoValue& value)
{
    return value.ToText();
}

// Conversion from and to JSON. Bytes have no JSON form and become null.
void Read(const engine::Data& data, KivoValue& value);
void Write(engine::Data& data, const KivoValue& value);

// The same for a map by itself.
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
