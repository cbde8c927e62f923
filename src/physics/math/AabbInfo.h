#pragma once

#include <cstdint>

namespace KeloPhysics {

enum class Layer : uint8_t;

// What the broadphase keeps of each shape. Places are whole steps.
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
