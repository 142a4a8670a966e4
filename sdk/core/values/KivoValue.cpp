/*
 * Holds JSON-like data as a tree: a value can contain lists and maps, which contain values again.
 * Lookups and conversions don't fail on a missing member or a wrong type but fall back to a shared
 * null value, an empty list or the caller's default. Reading and writing JSON walk the tree
 * recursively, with the overloads for maps and values calling each other. Names in a map are
 * unique, which every way of filling it preserves and comparison relies on.
 */
#include "sdk/core/values/KivoValue.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include <algorithm>
#include <cmath>
#include <unordered_set>

namespace sdk
{

// Lookups return references, so a miss needs an object that outlives the call.
static const KivoValue Nothing;

// ---------------------------------------------------------------- maps

KivoMap::KivoMap() = default;
// A repeated name overwrites the value at its first position: a=1, b=2, a=3 becomes a=3, b=2.
KivoMap::KivoMap(std::initializer_list<Entry> entries)
{
    for (const Entry& entry : entries)
        Set(entry.first, entry.second);
}
KivoMap::KivoMap(std::vector<Entry> entries) : _entries(std::move(entries))
{
    std::unordered_set<std::string> names;
    auto isRepeated = [&](const Entry& entry) { return !names.insert(entry.first).second; };
    // Runs from the back, so the last entry of each name is met first and kept, at its own
    // position: a=1, b=2, a=3 becomes b=2, a=3. The kept entries gather at the end, and base() is
    // where they start. The predicate refers to `names` outside itself, so copies of it share one
    // set.
    auto kept = std::remove_if(_entries.rbegin(), _entries.rend(), isRepeated);
    _entries.erase(_entries.begin(), kept.base());
}
// Defaulted here because KivoValue is still incomplete where the header declares KivoMap, and
// copying, moving or destroying entries needs the full type.
KivoMap::KivoMap(const KivoMap& other) = default;
KivoMap::KivoMap(KivoMap&& other) noexcept = default;
// The parameter already owns its entries before the swap, so a map can be assigned to itself or
// replaced by a map nested in it. The old entries are destroyed with the parameter.
KivoMap& KivoMap::operator=(KivoMap other) noexcept
{
    _entries.swap(other._entries);
    return *this;
}
KivoMap::~KivoMap() = default;

// A linear search. The pointer is valid only until the map changes, as Set can move the entries
// and Remove shifts them.
const KivoValue* KivoMap::Find(std::string_view name) const
{
    auto found = std::ranges::find(_entries, name, &Entry::first);
    return found == _entries.end() ? nullptr : &found->second;
}

const KivoValue& KivoMap::operator[](std::string_view name) const
{
    const KivoValue* found = Find(name);
    return found ? *found : Nothing;
}

void KivoMap::Set(std::string name, KivoValue value)
{
    if (auto known = std::ranges::find(_entries, name, &Entry::first); known != _entries.end())
        known->second = std::move(value);
    else
        _entries.emplace_back(std::move(name), std::move(value));
}

void KivoMap::Remove(std::string_view name)
{
    std::erase_if(_entries, [&](const Entry& entry) { return entry.first == name; });
}

KivoMap KivoMap::WithoutNulls() const
{
    KivoMap given = *this;
    // Only this level is filtered; nulls inside nested maps and lists stay.
    std::erase_if(given._entries, [](const Entry& entry) { return entry.second.IsNull(); });
    return given;
}

bool operator==(const KivoMap& a, const KivoMap& b)
{
    // Since names are unique, equal counts and a match for each entry of `a` leave no extra entry
    // in `b`.
    return a.Count() == b.Count() && std::ranges::all_of(a, [&](const KivoMap::Entry& entry) {
               const KivoValue* other = b.Find(entry.first);
               return other && *other == entry.second;
           });
}

// ---------------------------------------------------------------- values

bool operator==(const KivoValue& a, const KivoValue& b)
{
    const double *x = a.If<double>(), *y = b.If<double>();
    // Two doubles are compared here because the variant's own comparison would make NaN unequal to
    // itself. With 1 and 1.0 only one pointer is set, and the variant reports different types as
    // unequal.
    return x && y ? *x == *y || (std::isnan(*x) && std::isnan(*y)) : a._value == b._value;
}

// The common step of the numeric conversions. Null, bytes, lists and maps give nullopt, which lets
// the caller's default apply.
static std::optional<double> RealIn(const KivoValue& value)
{
    if (const auto* real = value.If<double>())
        return *real;
    if (const auto* whole = value.If<std::int64_t>())
        return double(*whole);
    if (const auto* flag = value.If<bool>())
        return *flag;
    const auto* text = value.If<std::string>();
    return text ? engine::ParseNumber<double>(*text) : std::nullopt;
}

// Integers in a text aren't parsed as double, which would lose digits.
static std::optional<std::int64_t> WholeIn(const KivoValue& value)
{
    if (const auto* whole = value.If<std::int64_t>())
        return *whole;
    const auto* text = value.If<std::string>();
    return text ? engine::ParseNumber<std::int64_t>(*text) : std::nullopt;
}

double KivoValue::ToDouble(double defaultValue) const
{
    return RealIn(*this).value_or(defaultValue);
}

bool KivoValue::ToBool(bool defaultValue) const
{
    // Words are tried first, as they aren't numbers. Other texts go on to the numeric rule below,
    // where "0" is false and "7" is true.
    if (const auto* text = If<std::string>())
        for (bool flag : {true, false})
            if (*text == (flag ? "true" : "false") || *text == engine::ToText(flag))
                return flag;
    return RealIn(*this).value_or(defaultValue) != 0;
}

std::int64_t KivoValue::ToInt(std::int64_t defaultValue) const
{
    if (std::optional<std::int64_t> whole = WholeIn(*this))
        return *whole;
    std::optional<double> real = RealIn(*this);
    // The bound keeps the cast defined, since a double of 2^63 or more doesn't fit. NaN fails the
    // comparison too and gives the default. In the usual rounding mode 2.5 becomes 2 and 3.5
    // becomes 4.
    return real && std::abs(*real) < 0x1p63 ? std::int64_t(std::nearbyint(*real)) : defaultValue;
}

std::string KivoValue::ToText(const std::string& defaultValue) const
{
    if (const auto* text = If<std::string>())
        return *text;
    if (const auto* real = If<double>())
        return engine::ToText(*real);
    if (const auto* whole = If<std::int64_t>())
        return engine::ToText(*whole);
    if (const auto* flag = If<bool>())
        return engine::ToText(*flag);
    // Only lists and maps get as far as the JSON form.
    return IsNull() || If<KivoBytes>() ? defaultValue : engine::ToJson(*this);
}

const KivoValue& KivoValue::operator[](std::string_view name) const
{
    const auto* map = If<KivoMap>();
    // A miss returns a null value that can be indexed again, so value["a"]["b"] needs no check in
    // between.
    return map ? (*map)[name] : Nothing;
}

const KivoList& KivoValue::Items() const
{
    static const KivoList none;
    const auto* list = If<KivoList>();
    return list ? *list : none;
}

// ---------------------------------------------------------------- JSON

namespace json = engine::json;

template <class Kind> static Kind As(const engine::Data& data)
{
    Kind content{};
    engine::Read(data, content);
    return content;
}

void Read(const engine::Data& data, KivoMap& map)
{
    json::Expect(json::Shape::Record, data);
    for (int i = 0; i < json::Count(data); ++i)
    {
        KivoValue item;
        Read(json::Element(data, i), item);
        // If a name repeats, Set keeps the later value.
        map.Set(json::KeyOf(data, i), std::move(item));
    }
}

void Read(const engine::Data& data, KivoValue& value)
{
    switch (json::KindOf(data))
    {
    case json::Kind::Null:
        value = {};
        break;
    case json::Kind::Bool:
        value = As<bool>(data);
        break;
    case json::Kind::Integer:
        value = As<long long>(data);
        break;
    case json::Kind::Float:
        value = As<double>(data);
        break;
    case json::Kind::Text:
        value = As<std::string>(data);
        break;
    case json::Kind::List: {
        KivoList list;
        // Each item is read straight into its place in the list. The reference from emplace_back
        // holds, as this list doesn't grow until the nested Read returns.
        for (int i = 0; i < json::Count(data); ++i)
            Read(json::Element(data, i), list.emplace_back());
        value = std::move(list);
        break;
    }
    case json::Kind::Record: {
        KivoMap map;
        Read(data, map);
        value = std::move(map);
        break;
    }
    }
}

void Write(engine::Data& data, const KivoMap& map)
{
    // Done even without entries, so that an empty map is still written as a record.
    json::MakeEmpty(json::Shape::Record, data);
    for (const auto& [name, item] : map)
        Write(json::AddMember(data, name), item);
}

void Write(engine::Data& data, const KivoValue& value)
{
    // Null and bytes match none of these branches, so `data` stays as the caller passed it.
    if (const auto* flag = value.If<bool>())
        engine::Write(data, *flag);
    else if (const auto* whole = value.If<std::int64_t>())
        engine::Write(data, (long long)*whole);
    else if (const auto* real = value.If<double>())
        engine::Write(data, *real);
    else if (const auto* text = value.If<std::string>())
        engine::Write(data, *text);
    else if (const auto* list = value.If<KivoList>())
    {
        json::MakeEmpty(json::Shape::List, data);
        for (const KivoValue& item : *list)
            Write(json::AddElement(data), item);
    }
    else if (const auto* map = value.If<KivoMap>())
        Write(data, *map);
}

} // namespace sdk
