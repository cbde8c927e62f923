#pragma once

#include <cstdint>

namespace KeloPhysics {

// Names the corners and sides of two shapes that make a contact point, so that the point finds its
// memory again in the next step.
struct Feature {
    // The first word is for shape A, the second for shape B.
    enum class Type : uint8_t { PointPoint, PointEdge, EdgePoint };
    Type type = Type::PointPoint;
    // Indices of the vertices, those of A first: one for a point, and two for an edge, which is a side of the
    // polygon. PointPoint doesn't use the third.
    uint8_t vert0 = 0;
    uint8_t vert1 = 0;
    uint8_t vert2 = 0;

    static const Feature invalid;

    constexpr uint32_t key() const {
        return static_cast<uint32_t>(type) | vert0 << 8 | vert1 << 16 | static_cast<uint32_t>(vert2) << 24;
    }
    friend constexpr bool operator==(Feature, Feature) = default;
};

inline constexpr Feature Feature::invalid{};

}  // namespace KeloPhysics
