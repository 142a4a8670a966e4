/*
 * Converts C++ values to and from JSON, with one branch of Read or Write chosen at compile time by
 * the kind of type. The branches call Read and Write again for their parts, down to types that
 * have overloads of their own. FromJson and ToJson are the way in, and run this recursion inside
 * Parse and Print. Reading updates the value passed in: record members and map entries that the
 * JSON lacks stay as they were, whereas a list is replaced.
 */
#pragma once

// JSON serialization of structs with Fields (records), vectors, maps, optionals and enums.

#include "engine/assets/Data.h"
#include "engine/values/Format.h"
#include <vector>

namespace engine
{

namespace detail
{
long long ParseNumber(const std::string& text); // throws if the text is not a number

JsonResult Parse(const std::string& text, const std::function<void(const Data&)>& read);
std::string Print(const std::function<void(Data&)>& write, bool indented);

// Error handling. Within Parse, invalid values and unknown members are ignored. Elsewhere, that is in
// templates, both functions throw.
void ReportMismatch(std::string_view part, const char* error);
void CheckMembers(const Data& data, const std::vector<std::string_view>& known);

// The int only stands in for the visitor that Read and Write pass, so Fields has to be a template
// that takes it by reference.
template <class T>
concept Record = requires(T& record, int& field) { record.Fields(field); };
template <class T>
concept Map = requires { typename T::mapped_type; };
template <class T>
concept Optional = requires(T& value) { value.has_value(); };
// A std::string fits this too, so it needs overloads of Read and Write that are preferred to the
// templates.
template <class T>
concept List = !Map<T> && requires(T& value) { value.push_back(value.front()); };

// std::int64_t is a long, which is a different type than long long.
template <class T>
concept Long = std::same_as<T, long> || std::same_as<T, unsigned long>;
template <class T> using LongLong = std::conditional_t<std::is_signed_v<T>, long long, unsigned long long>;

// Converts text, such as a map key, to an enumerator, an integer or a string.
template <class T> T FromText(const std::string& text)
{
    // Names go first. Text that is no known name has to be a number, which is taken as the
    // enumerator's value.
    if constexpr (std::is_enum_v<T>)
        if (T value{}; FindEnum(text, value))
            return value;
    if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
        return static_cast<T>(ParseNumber(text));
    else
        return text;
}

// Confines an error to one part: if ReportMismatch returns, the caller goes on with the next part.
// If it throws, the exception passes through the Attempt of each enclosing part, which reports it
// under its own name.
template <class Action> void Attempt(std::string_view part, Action action)
{
    try
    {
        action();
    }
    catch (const std::exception& error)
    {
        ReportMismatch(part, error.what());
    }
}

// A null leaves the value as it is, except for an optional, where null means empty and has to be
// read.
template <class T> void ReadPart(std::string_view name, const Data& data, T& value)
{
    if (!json::IsNull(data) || Optional<T>)
        Attempt(name, [&] { Read(data, value); });
}
} // namespace detail

template <class T> void Read(const Data& data, T& value)
{
    if constexpr (detail::Record<T>)
    {
        json::Expect(json::Shape::Record, data);
        std::vector<std::string_view> known;
        // Notes each name even if the JSON lacks it, so `known` is complete only after Fields has
        // run. CheckMembers needs the full list.
        auto field = [&](const char* name, auto& member) {
            known.push_back(name);
            if (const Data* found = json::Member(data, name))
                detail::ReadPart(name, *found, member);
        };
        value.Fields(field);
        detail::CheckMembers(data, known);
    }
    else if constexpr (detail::Map<T>)
    {
        json::Expect(json::Shape::Record, data);
        for (int i = 0; i < json::Count(data); ++i)
            detail::Attempt(json::KeyOf(data, i), [&] {
                auto key = detail::FromText<typename T::key_type>(json::KeyOf(data, i));
                auto old = value.find(key);
                // Starts from the present entry, so that a partial record changes only what it
                // names: {"a": {"x": 5}} read over an entry with x 1 and y 2 gives x 5 and y 2. As
                // this is a copy, an exception from Read leaves the map's own entry untouched.
                typename T::mapped_type item = old == value.end() ? typename T::mapped_type{} : old->second;
                Read(json::Element(data, i), item);
                value.insert_or_assign(std::move(key), std::move(item));
            });
    }
    else if constexpr (detail::Optional<T>)
    {
        // Starts from a fresh item, so unlike a map entry it takes over nothing from the old
        // value.
        typename T::value_type item{};
        if (!json::IsNull(data))
            Read(data, item);
        value = json::IsNull(data) ? T{} : T{std::move(item)};
    }
    else if constexpr (detail::List<T>)
    {
        json::Expect(json::Shape::List, data);
        value.clear();
        for (int i = 0; i < json::Count(data); ++i)
        {
            // An element that is null or ignored as invalid is still added, which keeps the later
            // ones at their index: [1, null, 3] becomes 1, 0, 3 in a list of ints.
            typename T::value_type item{};
            detail::ReadPart(ToText(i), json::Element(data, i), item);
            value.push_back(std::move(item));
        }
    }
    else if constexpr (detail::Long<T>)
    {
        detail::LongLong<T> number = 0;
        Read(data, number);
        value = T(number);
    }
    else
    {
        static_assert(std::is_enum_v<T>, "Give it Fields, or a Read of its own.");
        std::string name;
        Read(data, name);
        value = detail::FromText<T>(name);
    }
}

template <class T> void Write(Data& data, const T& value)
{
    if constexpr (detail::Record<T>)
    {
        json::MakeEmpty(json::Shape::Record, data);
        auto field = [&](const char* name, auto& member) { Write(json::AddMember(data, name), member); };
        // Fields isn't const because Read assigns through it. The visitor here only reads the
        // members.
        const_cast<T&>(value).Fields(field);
    }
    else if constexpr (detail::Map<T>)
    {
        json::MakeEmpty(json::Shape::Record, data);
        for (const auto& [key, item] : value)
            Write(json::AddMember(data, ToText(key)), item);
    }
    else if constexpr (detail::Optional<T>)
    {
        // An empty optional writes nothing, but within a record its member has already been added
        // under its name.
        if (value)
            Write(data, *value);
    }
    else if constexpr (detail::List<T>)
    {
        json::MakeEmpty(json::Shape::List, data);
        for (const auto& item : value)
            Write(json::AddElement(data), item);
    }
    else if constexpr (detail::Long<T>)
        Write(data, detail::LongLong<T>(value));
    else
    {
        static_assert(std::is_enum_v<T>, "Give it Fields, or a Write of its own.");
        // Enums are stored by value, so an enumerator can be renamed, but a changed number alters
        // what saved data means.
        Write(data, int(value));
    }
}

template <class Record> JsonResult FromJson(const std::string& text, Record& record)
{
    // The record is filled in place, so defaults set before the call survive where the text has no
    // such member.
    return detail::Parse(text, [&](const Data& data) { Read(data, record); });
}

template <class Record> std::string ToJson(const Record& record, bool indented)
{
    return detail::Print([&](Data& data) { Write(data, record); }, indented);
}

} // namespace engine
