#include "sdk/core/values/IdUtils.h"

#include "sdk/core/values/Hash.h"
#include <algorithm>
#include <charconv>
#include <optional>
#include <random>
#include <stdexcept>

namespace sdk
{

// Formats 32 hexadecimal digits as a UUID: groups of 8, 4, 4, 4 and 12.
static std::string FormatUuid(std::string digits)
{
    for (size_t place : {20, 16, 12, 8})
        digits.insert(place, "-");
    return digits;
}

static std::string UuidOf(std::string bytes, int version)
{
    bytes[6] = char((bytes[6] & 0x0F) | version << 4);
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    return FormatUuid(ToHex(bytes));
}

std::string IdUtils::UuidV4()
{
    std::random_device chance; // not a seeded generator: seeds of 32 bits would soon collide
    std::string bytes(16, 0);
    std::ranges::generate(bytes, [&] { return char(chance()); });
    return UuidOf(bytes, 4);
}

static std::string BytesOf(std::string_view uuid)
{
    std::string digits(uuid), bytes;
    std::erase(digits, '-');
    for (size_t i = 0; i + 1 < digits.size(); i += 2)
    {
        unsigned char byte = 0;
        if (std::from_chars(&digits[i], &digits[i] + 2, byte, 16).ptr == &digits[i] + 2)
            bytes += char(byte);
    }
    if (digits.size() != 32 || bytes.size() != 16)
        throw std::invalid_argument("'" + std::string(uuid) + "' isn't a UUID");
    return bytes;
}

std::string IdUtils::UuidV5(std::string_view namespaceId, std::string_view name)
{
    const std::string text = BytesOf(namespaceId) + std::string(name);
    return UuidOf(BytesOf(HashOf(text, 40).substr(0, 32)), 5);
}

std::string IdUtils::KivoKeyUuid(std::string_view key)
{
    return UuidV5("20c43b09-bc56-5507-aa79-75d501d7d90e", key);
}

// Converts UTF-8 to Latin-1. Returns nullopt if a character has a code above 255.
static std::optional<std::string> Latin1Of(std::string_view text)
{
    std::string bytes;
    for (size_t i = 0; i < text.size(); ++i)
    {
        unsigned char letter = text[i];
        if (letter >= 0xC4 || (letter >= 0x80 && i + 1 == text.size()))
            return {};
        bytes += char(letter < 0x80 ? letter : (letter & 3) << 6 | (text[++i] & 0x3F));
    }
    return bytes;
}

// Encodes a short user id as a UUID that contains it. Returns nullopt if it is too long or not Latin-1.
static std::optional<std::string> Uid2Uuid(std::string_view uid)
{
    constexpr size_t MaxLength = 13; // characters
    std::optional<std::string> letters = Latin1Of(uid);
    if (!letters || letters->size() > MaxLength || letters->empty())
        return {};
    const std::string digits = ToHex(*letters);
    return FormatUuid("1b6eb1" + std::string(2 * MaxLength - digits.size(), '0') + digits);
}

std::string IdUtils::BuildKivoUserUuid(std::string_view uid)
{
    const auto letters = std::ranges::count_if(uid, [](char byte) { return (byte & 0xC0) != 0x80; });
    if (letters <= 4)
        return "";
    return Uid2Uuid(uid.substr(uid.rfind('-') + 1)).value_or(KivoKeyUuid(uid));
}

} // namespace sdk
