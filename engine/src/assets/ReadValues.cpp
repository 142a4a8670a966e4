#include "assets/Json.h"
#include "engine/host/Log.h"
#include "engine/templates/Template.h"
#include "engine/values/Curve.h"
#include "engine/values/Texts.h"
#include "templates/Prototype.h"
#include <charconv>
#include <cmath>

namespace engine
{

template <class Number> static std::optional<Number> NumberFromString(const Json& json)
{
    return json.is_string() ? ParseNumber<Number>(json.get_ref<const std::string&>()) : std::nullopt;
}

static double ToDouble(const Json& json)
{
    double value = 0;
    if (json.is_number())
        value = json.get<double>();
    else if (json.is_boolean())
        value = json.get<bool>();
    else if (auto number = NumberFromString<double>(json))
        value = *number;
    else
        ThrowTypeMismatch(json, "number");
    // Needed for strings, as from_chars also accepts "inf" and "nan".
    if (!std::isfinite(value))
        ThrowTypeMismatch(json, "number");
    return value;
}

// Keeps the full 64-bit precision; fractions are rounded to the nearest integer.
template <class Integer> static Integer ToInteger(const Json& json)
{
    // A double holds 2^63 and 2^64 exactly, but not the largest integers just below them. So End
    // is the first value that is too large, and the check below excludes it.
    constexpr double End = std::is_signed_v<Integer> ? 0x1p63 : 0x1p64,
                     Start = std::is_signed_v<Integer> ? -End : 0;
    // This and the next two cases avoid double, which has 53 bits of precision and would turn
    // 9007199254740993 into 9007199254740992.
    if (auto number = NumberFromString<Integer>(json))
        return *number;
    if (json.is_number_unsigned() && std::in_range<Integer>(json.get<unsigned long long>()))
        return Integer(json.get<unsigned long long>());
    if (json.is_number_integer() && !json.is_number_unsigned() &&
        std::in_range<Integer>(json.get<long long>()))
        return Integer(json.get<long long>());
    // Fractions, booleans and strings such as "2.6" get here. In the default rounding mode halves
    // go to the even neighbor: 2.5 gives 2, 3.5 gives 4.
    double rounded = std::nearbyint(ToDouble(json));
    if (rounded < Start || rounded >= End)
        ThrowTypeMismatch(json, "number of 64 bits");
    return Integer(rounded);
}

long long detail::ParseNumber(const std::string& text)
{
    // As a JSON string, the text follows the same rules as strings in a file: "2.6" gives 3, and
    // "abc" throws.
    return ToInteger<long long>(Json(text));
}

void Read(const Data& data, bool& value)
{
    // Other text than these four words has to be a number: "1" is true, "0" is false and "yes"
    // throws.
    std::string text = data.is_string() ? data.get<std::string>() : "";
    if (text == "true" || text == "True")
        value = true;
    else if (text == "false" || text == "False")
        value = false;
    else
        value = ToDouble(data) != 0;
}

void Read(const Data& data, long long& value)
{
    value = ToInteger<long long>(data);
}

void Read(const Data& data, unsigned long long& value)
{
    value = ToInteger<unsigned long long>(data);
}

void Read(const Data& data, int& value)
{
    // Read with 64 bits first, so that 3000000000 is reported instead of wrapping around to a
    // negative number.
    long long whole = ToInteger<long long>(data);
    if (!std::in_range<int>(whole))
        ThrowTypeMismatch(data, "number of 32 bits");
    value = int(whole);
}

void Read(const Data& data, double& value)
{
    value = ToDouble(data);
}

void Read(const Data& data, float& value)
{
    double number = ToDouble(data);
    // Checked before the cast, as converting a double beyond the range of float, such as 1e39, is
    // undefined behavior.
    if (std::abs(number) > std::numeric_limits<float>::max())
        ThrowTypeMismatch(data, "number of 32 bits");
    value = float(number);
}

void Read(const Data& data, std::string& value)
{
    if (data.is_structured() || data.is_null())
        ThrowTypeMismatch(data, "text");
    // Numbers and booleans become their JSON text, so 12 is read as "12" and true as "true".
    value = data.is_string() ? data.get<std::string>() : data.dump();
}

void Read(const Data& data, JsonText& value)
{
    if (data.is_structured())
        value.text = data.dump();
    else
        Read(data, value.text);
}

template <size_t Count> static std::array<float, Count> ToFloats(const Data& data)
{
    if (!data.is_array() || data.size() != Count)
        ThrowTypeMismatch(data, "list of " + std::to_string(Count));
    std::array<float, Count> numbers;
    // Elements follow the rules for a single float, so ["1", 2] is a valid Vec2.
    for (size_t i = 0; i < Count; ++i)
        Read(AsData(data[i]), numbers[i]);
    return numbers;
}

void Read(const Data& data, Vec2& value)
{
    auto [x, y] = ToFloats<2>(data);
    value = {x, y};
}

void Read(const Data& data, Anchor& value)
{
    auto [left, bottom, right, top] = ToFloats<4>(data);
    value = {{left, bottom}, {right, top}};
}

void Read(const Data& data, Edges& value)
{
    auto [left, bottom, right, top] = ToFloats<4>(data);
    value = {left, bottom, right, top};
}

static std::map<std::string, Color> colorNames;

void RegisterColors(std::map<std::string, Color> names)
{
    // Registering the same colors again keeps the template cache.
    if (names == colorNames)
        return;
    colorNames = std::move(names);
    ClearTemplateCache();
}

std::optional<Color> ParseColor(const std::string& text)
{
    if (auto named = colorNames.find(text); named != colorNames.end())
        return named->second;
    // A capitalized word counts as a color name, so an unknown one gives gray instead of a
    // mismatch. It is logged only if names have been registered.
    if (!text.empty() && text[0] >= 'A' && text[0] <= 'Z')
    {
        if (!colorNames.empty())
            Log::Error("There is no color '" + text + "'");
        return Color{0.5f, 0.5f, 0.5f};
    }
    unsigned bits = 0;
    const char* end = text.data() + text.size();
    // Comparing the end pointer rejects text with other characters than hex digits, such as
    // #12345g. Eight digits just fill the 32 bits.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, bits, 16).ptr != end)
        return {};
    // Appends 255 as the fourth part: #ff8000 becomes 0xff8000ff, which splits into 1, 0.502, 0
    // and 1.
    if (text.size() == 7)
        bits = bits << 8 | 255;
    auto part = [&](int shift) { return float(bits >> shift & 255) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

void Read(const Data& data, Color& value)
{
    std::string text;
    Read(data, text);
    std::optional<Color> color = ParseColor(text);
    if (!color)
        ThrowTypeMismatch(data, "color");
    value = *color;
}

void Read(const Data& data, Ease& ease)
{
    static const std::map<std::string, Ease> eases{
        {"Linear", Linear},       {"InQuad", InQuad},     {"OutQuad", OutQuad}, {"InOutQuad", InOutQuad},
        {"InCubic", InCubic},     {"OutCubic", OutCubic}, {"InSine", InSine},   {"OutSine", OutSine},
        {"InOutSine", InOutSine}, {"InBack", InBack},     {"OutBack", OutBack}};
    // Text must be one of the names above; any other value is read as a curve, which needs at
    // least one key.
    if (data.is_string())
    {
        auto found = eases.find(data.get<std::string>());
        if (found == eases.end())
            ThrowTypeMismatch(data, "ease");
        ease = found->second;
        return;
    }
    Curve curve;
    Read(data, curve);
    if (curve.keys.empty())
        ThrowTypeMismatch(data, "curve");
    ease = curve;
}

} // namespace engine
