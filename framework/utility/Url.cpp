/*
 * Percent-encodes text byte by byte.
 */
#include "framework/utility/Url.h"

namespace game::Utility
{

std::string Url::Escape(const std::string& text)
{
    static const std::string kept = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string escaped;
    // `unsigned char` keeps both indexes into `digits` within 0 to 15 for bytes above 127: 0xE9 =
    // 233 gives 14 and 9, so %E9.
    for (unsigned char byte : text)
        if (kept.find(char(byte)) != std::string::npos)
            escaped += char(byte);
        else
            escaped += {'%', digits[byte / 16], digits[byte % 16]};
    return escaped;
}

} // namespace game::Utility
