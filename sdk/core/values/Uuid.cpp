#include "sdk/core/values/Uuid.h"

#include <random>

namespace sdk
{

std::string NewUuid()
{
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device chance; // a seed for a generator would make two players alike too soon
    std::string uuid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx"; // version 4
    for (char& letter : uuid)
        if (letter == 'x' || letter == 'y')
            letter = Digits[letter == 'x' ? chance() % 16 : 8 + chance() % 4];
    return uuid;
}

} // namespace sdk
