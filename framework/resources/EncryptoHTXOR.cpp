#include "framework/resources/EncryptoHTXOR.h"

#include "engine/host/Files.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"

namespace game
{

void EncryptoHTXOR::XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey)
{
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = char(bytes[i] ^ (i < bytes.size() / 4 ? hKey : tKey));
}

std::optional<std::string> EncryptoHTXOR::Encrypt(const std::string& path, unsigned char hKey,
                                                  unsigned char tKey)
{
    std::optional<std::string> bytes = Files::Read(path);
    if (bytes)
        XORBytes(*bytes, hKey, tKey);
    else
        LogKit::E("Encrypt " + path + " failed");
    return bytes;
}

} // namespace game
