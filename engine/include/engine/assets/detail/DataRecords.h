#pragma once

// How records, lists, maps and optionals are read and written. Nothing here is meant to be read by its users.

#include "engine/assets/Data.h"

namespace engine
{

namespace detail
{
const Data* Member(const Data& data, std::string_view name); // none when it is not mentioned
int Count(const Data& data);
const Data& Element(const Data& data, int index);
std::string KeyOf(const Data& data, int index);
bool IsNull(const Data& data);
void BeginMap(Data& data); // an empty one is written, too
void BeginList(Data& data);
Data& AddMember(Data& data, std::string_view name);
Data& AddElement(Data& data);
bool Parse(const std::string& text, const std::function<void(const Data&)>& read);
std::string Print(const std::function<void(Data&)>& write, bool indented);

template <class T>
concept Record = requires(T& record, int& field) { record.Fields(field); };
template <class T>
concept Map = requires { typename T::mapped_type; };
template <class T>
concept Optional = requires(T& value) { value.has_value(); };
template <class T>
concept List = !Map<T> && requires(T& value) { value.push_back(value.front()); };
} // namespace detail

template <class T> void Read(const Data& data, T& value)
{
    if constexpr (detail::Record<T>)
    {
        auto field = [&](const char* name, auto& member) {
            if (const Data* found = detail::Member(data, name))
                Read(*found, member);
        };
        value.Fields(field);
    }
    else if constexpr (detail::Map<T>)
    {
        for (int i = 0; i < detail::Count(data); ++i)
        {
            typename T::key_type key{};
            if constexpr (std::is_enum_v<typename T::key_type>)
                detail::FindEnum(detail::KeyOf(data, i), key);
            else
                key = detail::KeyOf(data, i);
            Read(detail::Element(data, i), value[key]);
        }
    }
    else if constexpr (detail::Optional<T>)
    {
        value.reset();
        if (!detail::IsNull(data))
            Read(data, value.emplace());
    }
    else if constexpr (detail::List<T>)
    {
        value.resize(detail::Count(data));
        for (size_t i = 0; i < value.size(); ++i)
            Read(detail::Element(data, int(i)), value[i]);
    }
    else
    {
        static_assert(std::is_enum_v<T>, "Give it Fields, or a Read of its own.");
        std::string name;
        Read(data, name);
        if (detail::FindEnum(name, value))
            return;
        int number = int(value);
        Read(data, number);
        value = static_cast<T>(number);
    }
}

template <class T> void Write(Data& data, const T& value)
{
    if constexpr (detail::Record<T>)
    {
        auto field = [&](const char* name, auto& member) { Write(detail::AddMember(data, name), member); };
        const_cast<T&>(value).Fields(field);
    }
    else if constexpr (detail::Map<T>)
    {
        detail::BeginMap(data);
        for (const auto& [key, item] : value)
            if constexpr (std::is_enum_v<typename T::key_type>)
                Write(detail::AddMember(data, detail::EnumName(key)), item);
            else
                Write(detail::AddMember(data, key), item);
    }
    else if constexpr (detail::Optional<T>)
    {
        if (value)
            Write(data, *value);
    }
    else if constexpr (detail::List<T>)
    {
        detail::BeginList(data);
        for (const auto& item : value)
            Write(detail::AddElement(data), item);
    }
    else
    {
        static_assert(std::is_enum_v<T>, "Give it Fields, or a Write of its own.");
        Write(data, int(value));
    }
}

template <class Record> bool FromJson(const std::string& text, Record& record)
{
    return detail::Parse(text, [&](const Data& data) { Read(data, record); });
}

template <class Record> std::string ToJson(const Record& record, bool indented)
{
    return detail::Print([&](Data& data) { Write(data, record); }, indented);
}

} // namespace engine
