#include "assets/Json.h"
#include "engine/core/Curve.h"

namespace engine
{

namespace detail
{
const Data* Member(const Data& data, std::string_view name)
{
    auto found = data.find(name);
    return found == data.end() ? nullptr : &AsData(*found);
}
int Count(const Data& data)
{
    return int(data.size());
}
const Data& Element(const Data& data, int index)
{
    return AsData(*std::next(data.begin(), index));
}
std::string KeyOf(const Data& data, int index)
{
    return std::next(data.begin(), index).key();
}
bool IsNull(const Data& data)
{
    return data.is_null();
}
void BeginMap(Data& data)
{
    static_cast<Json&>(data) = Json::object();
}
void BeginList(Data& data)
{
    static_cast<Json&>(data) = Json::array();
}
Data& AddMember(Data& data, std::string_view name)
{
    return static_cast<Data&>(data[std::string(name)]);
}
Data& AddElement(Data& data)
{
    return static_cast<Data&>(data.emplace_back());
}

bool Parse(const std::string& text, const std::function<void(const Data&)>& read)
{
    Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded())
        return false;
    read(AsData(json));
    return true;
}

std::string Print(const std::function<void(Data&)>& write, bool indented)
{
    Json json;
    write(static_cast<Data&>(json));
    return json.dump(indented ? 2 : -1);
}
} // namespace detail

template <class Number> static void ReadNumber(const Data& data, Number& value)
{
    if (data.is_string())
        value = Number(std::stod(data.get<std::string>()));
    else if (!data.is_null())
        value = data.get<Number>();
}

void Read(const Data& data, bool& value)
{
    if (!data.is_null())
        value = data.is_boolean() ? data.get<bool>() : data != 0;
}
void Read(const Data& data, int& value)
{
    ReadNumber(data, value);
}
void Read(const Data& data, long long& value)
{
    ReadNumber(data, value);
}
void Read(const Data& data, float& value)
{
    ReadNumber(data, value);
}
void Read(const Data& data, double& value)
{
    ReadNumber(data, value);
}
void Read(const Data& data, std::string& value)
{
    if (!data.is_null())
        value = data.is_string() ? data.get<std::string>() : data.dump();
}
void Read(const Data& data, Vec2& value)
{
    value = {data.at(0), data.at(1)};
}
void Read(const Data& data, Anchor& value)
{
    value = {{data.at(0), data.at(1)}, {data.at(2), data.at(3)}};
}
void Read(const Data& data, Edges& value)
{
    value = {data.at(0), data.at(1), data.at(2), data.at(3)};
}
void Read(const Data& data, Color& value)
{
    unsigned long bits = std::stoul(data.get<std::string>().substr(1), nullptr, 16);
    if (data.get<std::string>().size() == 7)
        bits = bits << 8 | 255;
    value = {(bits >> 24 & 255) / 255.f, (bits >> 16 & 255) / 255.f, (bits >> 8 & 255) / 255.f,
             (bits & 255) / 255.f};
}
void Read(const Data& data, Ease& ease)
{
    static const std::map<std::string, Ease> eases{{"Linear", Linear},
                                                   {"InQuad", InQuad},
                                                   {"OutQuad", OutQuad},
                                                   {"InOutQuad", InOutQuad},
                                                   {"OutBack", OutBack}};
    if (data.is_string())
        ease = eases.at(data.get<std::string>());
    else
    {
        Curve curve;
        Read(data, curve);
        ease = curve;
    }
}

template <class Value> static void Put(Data& data, const Value& value)
{
    static_cast<Json&>(data) = value;
}
void Write(Data& data, bool value)
{
    Put(data, value);
}
void Write(Data& data, int value)
{
    Put(data, value);
}
void Write(Data& data, long long value)
{
    Put(data, value);
}
void Write(Data& data, float value)
{
    Put(data, value);
}
void Write(Data& data, double value)
{
    Put(data, value);
}
void Write(Data& data, const std::string& value)
{
    Put(data, value);
}

} // namespace engine
