/*
 * Connects the JSON library with the serialization code, which sees values only as Data. Parse and
 * Print each wrap a callback that reads or writes a whole document, while the functions in json
 * take values apart or build them up. Mismatches and unknown members go through the thread-local
 * currentResult: during Parse they are recorded there, otherwise they are thrown.
 */
#include "assets/Json.h"
#include "engine/tasks/Finally.h"
#include <algorithm>

namespace engine
{

// Where Parse records the first value that it skips; nullptr while a template is read.
static thread_local JsonResult* currentResult = nullptr;

// Returns normally during Parse, so that the caller can go on with the next value; only the first
// error is kept.
void detail::ReportMismatch(std::string_view part, const char* error)
{
    std::string message = std::string(part) + ": " + error;
    if (!currentResult)
        throw std::runtime_error(message);
    if (currentResult->error.empty())
        currentResult->error = message;
}

json::Kind json::KindOf(const Data& data)
{
    switch (data.type())
    {
    case Json::value_t::boolean:
        return Kind::Bool;
    case Json::value_t::number_integer:
        return Kind::Integer;
    case Json::value_t::number_unsigned:
        // 9223372036854775807 is still an Integer, while 9223372036854775808 no longer fits long
        // long and counts as Float.
        return std::in_range<long long>(data.get<unsigned long long>()) ? Kind::Integer : Kind::Float;
    case Json::value_t::number_float:
        return Kind::Float;
    case Json::value_t::string:
        return Kind::Text;
    case Json::value_t::array:
        return Kind::List;
    case Json::value_t::object:
        return Kind::Record;
    default:
        return Kind::Null;
    }
}

void json::Expect(Shape shape, const Data& data)
{
    if (shape == Shape::Record ? !data.is_object() : !data.is_array())
        ThrowTypeMismatch(data, shape == Shape::Record ? "record" : "list");
}

const Data* json::Member(const Data& data, std::string_view name)
{
    auto found = data.find(name);
    return found == data.end() ? nullptr : &AsData(*found);
}

int json::Count(const Data& data)
{
    return int(data.size());
}

const Data& json::Element(const Data& data, int index)
{
    // Also works for records, where KeyOf gives the name at the same index. The index must be
    // below Count, as nothing checks it here.
    return AsData(*std::next(data.begin(), index));
}

std::string json::KeyOf(const Data& data, int index)
{
    return std::next(data.begin(), index).key();
}

bool json::IsNull(const Data& data)
{
    return data.is_null();
}

void detail::CheckMembers(const Data& data, const std::vector<std::string_view>& known)
{
    // Only the first unknown name is kept, so after that the remaining records needn't be
    // searched.
    if (currentResult && !currentResult->unknown.empty())
        return;
    for (const auto& [name, value] : data.items())
    {
        if (std::ranges::find(known, name) != known.end())
            continue;
        if (!currentResult)
            throw std::runtime_error("there is no member '" + name + "'");
        currentResult->unknown = name;
        return;
    }
}

JsonResult detail::Parse(const std::string& text, const std::function<void(const Data&)>& read)
{
    JsonResult parsed;
    // Puts the outer result back even after an exception, so a callback may call Parse itself.
    Finally end([before = std::exchange(currentResult, &parsed)] { currentResult = before; });
    try
    {
        // The document is a temporary that lives until this call ends, so the callback must not
        // keep references into it.
        read(AsData(ParseJson(text)));
        // Reached unless something throws; a mismatch that was merely recorded leaves this true
        // with an error set.
        parsed.isRead = true;
    }
    catch (const std::exception& error)
    {
        parsed.error = error.what();
    }
    return parsed;
}

void json::MakeEmpty(Shape shape, Data& data)
{
    static_cast<Json&>(data) = shape == Shape::Record ? Json::object() : Json::array();
}

Data& json::AddMember(Data& data, std::string_view name)
{
    // An existing name gives its present value, a new one starts as null. The members of
    // ordered_json are stored in a vector, so adding another can invalidate references returned
    // earlier.
    return static_cast<Data&>(data[std::string(name)]);
}

Data& json::AddElement(Data& data)
{
    return static_cast<Data&>(data.emplace_back());
}

std::string detail::Print(const std::function<void(Data&)>& write, bool indented)
{
    Json json;
    write(static_cast<Data&>(json));
    // Bytes that are not valid UTF-8 are replaced, where the library's default is to throw.
    return json.dump(indented ? 2 : -1, ' ', false, Json::error_handler_t::replace);
}

// Decides whether text is embedded as JSON or as a string: [1, 2], 12 and true become JSON, while
// abc, null and text in quotes stay strings with exactly these characters.
static Json ParseOrQuote(const std::string& text)
{
    try
    {
        Json json = ParseJson(text);
        bool isPlain = json.is_number() || json.is_boolean();
        if (json.is_structured() || (isPlain && json.dump() == text)) // "1.10" must not become 1.1
            return json;
    }
    catch (const std::runtime_error&)
    {
    }
    return text;
}

template <class Value> static void Assign(Data& data, const Value& value)
{
    // Data has no assignment from plain values, so its base class does it.
    static_cast<Json&>(data) = value;
}

void Write(Data& data, const JsonText& value)
{
    Assign(data, ParseOrQuote(value.text));
}
void Write(Data& data, bool value)
{
    Assign(data, value);
}
void Write(Data& data, int value)
{
    Assign(data, value);
}
void Write(Data& data, long long value)
{
    Assign(data, value);
}
void Write(Data& data, unsigned long long value)
{
    Assign(data, value);
}
void Write(Data& data, float value)
{
    Assign(data, ShortestDouble(value));
}
void Write(Data& data, double value)
{
    Assign(data, value);
}
void Write(Data& data, const std::string& value)
{
    Assign(data, value);
}

} // namespace engine
