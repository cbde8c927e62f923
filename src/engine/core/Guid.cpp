#include "engine/core/Guid.h"

#include <random>

namespace engine {

std::string NewGuid() {
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device random;
    // The 4 marks a random GUID. After the third dash, such a GUID has one of the digits 8, 9, a and b.
    std::string guid = "xxxxxxxx-xxxx-4xxx-vxxx-xxxxxxxxxxxx";
    for (char& digit : guid) {
        if (digit == 'x') digit = Digits[random() % 16];
        if (digit == 'v') digit = Digits[8 + random() % 4];
    }
    return guid;
}

}  // namespace engine
