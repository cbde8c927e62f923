#pragma once

#include <cstdint>

namespace KeloPhysics {

enum class Layer : uint8_t;

// A shape as the broadphase compares it: by its bounding box, in 16-bit units, and by what it may touch.
struct AabbInfo {
    int16_t minX = 0;
    int16_t maxX = 0;
    int16_t minY = 0;
    int16_t maxY = 0;
    int16_t collisionGroup = 0;
    Layer layer{};
    bool isTrigger = false;

    friend bool operator==(const AabbInfo&, const AabbInfo&) = default;
};

}  // namespace KeloPhysics
