#include "framework/resources/DecryptoHTXOR.h"

#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "framework/resources/EncryptoHTXOR.h"
#include <chrono>

namespace game
{

void DecryptoHTXOR::XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey)
{
    using namespace std::chrono;
    const auto start = steady_clock::now();
    EncryptoHTXOR::XORBytes(bytes, hKey, tKey);
    const auto passed = duration_cast<milliseconds>(steady_clock::now() - start);
    LogKit::I(Format("解密耗时 = {0} ms", passed.count()));
}

std::optional<std::string> DecryptoHTXOR::DecryptStream(const std::string& path, unsigned char hKey,
                                                        unsigned char tKey)
{
    std::optional<std::string> bytes = Files::Read(path);
    if (bytes)
        XORBytes(*bytes, hKey, tKey);
    else
        LogKit::E(Format("DecryptStream {0} failed, {1}", path, "it can't be read"));
    return bytes;
}

} // namespace game
