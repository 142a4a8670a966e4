/*
 * Encodes bytes as Base64 text, turning each group of up to three bytes into four digits.
 */
#include "framework/utility/Base64.h"

namespace game::Utility
{

std::string Base64::Encode(const std::string& bytes)
{
    static constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3)
    {
        unsigned group = 0; // of three bytes, four digits
        for (size_t j = i; j < i + 3; ++j)
            group = group << 8 | (j < bytes.size() ? static_cast<unsigned char>(bytes[j]) : 0);
        // '=' replaces digits without input: the single byte "M" (77) gives the digits 19 and 16,
        // so "TQ==".
        for (size_t digit = 0; digit < 4; ++digit)
            text += i + digit <= bytes.size() ? digits[group >> (18 - 6 * digit) & 63] : '=';
    }
    return text;
}

} // namespace game::Utility
