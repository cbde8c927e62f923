#pragma once

#include "engine/math/Color.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/Vec2.h"

namespace KeloPhysics::Viewers {

namespace Colors {
inline constexpr engine::Color Red{1.0f, 0.0f, 0.0f};
inline constexpr engine::Color Green{0.0f, 1.0f, 0.0f};
inline constexpr engine::Color Blue{0.0f, 0.0f, 1.0f};
inline constexpr engine::Color White{1.0f, 1.0f, 1.0f};
inline constexpr engine::Color Magenta{1.0f, 0.0f, 1.0f};
inline constexpr engine::Color Yellow = engine::Color::FromBytes(255, 235, 4);
inline constexpr engine::Color Grey{0.5f, 0.5f, 0.5f};
}  // namespace Colors

// Converts a point of the physics world to the 3D coordinates that GlDrawer needs.
constexpr engine::Vector3 At(Kelo::Math::Vec2 point, float z = 0.0f) {
    return {point.x, point.y, z};
}

}  // namespace KeloPhysics::Viewers
