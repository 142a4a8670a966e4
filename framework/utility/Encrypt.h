#pragma once

#include <string>

// Operations on binary data, which is kept in std::string.
namespace game::Utility::Encrypt
{

inline std::string ConcatenateBytes(const std::string& array1, const std::string& array2)
{
    return array1 + array2;
}

// In place; applying it twice restores the data.
inline std::string& XOR(std::string& data, unsigned char key)
{
    for (char& byte : data)
        byte = char(byte ^ key);
    return data;
}

} // namespace game::Utility::Encrypt
