#pragma once

#include <cstdint>

namespace KeloPhysics {

enum class Layer : uint8_t;

// What the broadphase keeps of each shape; heights are quantised.
struct AabbInfo {
    int16_t minY = 0;
    int16_t maxY = 0;
    // The shape's position in the list of open boxes; in that list's own copies, the shape's index.
    int16_t overlapIdx = 0;
    int16_t collisionGroup = 0;
    Layer layer{};
    bool isTrigger = false;

    friend bool operator==(const AabbInfo&, const AabbInfo&) = default;
};

}  // namespace KeloPhysics
