#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/math/Vector3.h"

namespace engine {
class Collider;
struct Ray;
}  // namespace engine

// Finds what lies under a point of the screen, as seen by the main camera, which has to exist. Screen
// positions are in pixels. The level's plane is z = 0.
namespace Utils {

engine::Vector3 GetWorldPointFromScreenPos(engine::Vector2 screenPos);  // in the level's plane
// Radius in pixels around a touch within which objects still count as touched; 0 for a mouse.
float GetTouchRadius();
// Returns the collider under the point (or within the touch radius) whose object is nearest to the point on
// the screen, or null. `filter` can exclude colliders.
engine::Collider* GetClosestRaycastHit(engine::Vector2 screenPos, uint32_t layerMask,
                                       const std::function<bool(const engine::Collider&)>& filter = {});
// Where the ray's line meets the level's plane, even behind its origin.
engine::Vector3 CastRayToPlane(const engine::Ray& ray);
// Where the ray meets a plane, by default the level's. Empty when the plane is behind the ray or parallel to
// it.
std::optional<engine::Vector3> FindHitOnPlane(const engine::Ray& ray, engine::Vector3 point = {},
                                              engine::Vector3 normal = {0.0f, 0.0f, 1.0f});

}  // namespace Utils
