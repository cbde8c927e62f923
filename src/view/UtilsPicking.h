#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/math/Vector3.h"

namespace engine {
class Collider;
struct Ray;
}  // namespace engine

// What lies under a point of the screen, through the main camera, which has to be there.
namespace Utils {

engine::Vector3 GetWorldPointFromScreenPos(engine::Vector2 screenPos);  // in the level's plane
// How far from its middle a finger still means what it touches, in pixels; a mouse points exactly.
float GetFingerReach();
// Of all colliders under the point, or a finger's tip, the one whose object stands nearest to it on the
// screen, or none. Some may not be meant at all.
engine::Collider* GetClosestRaycastHit(engine::Vector2 screenPos, uint32_t layerMask,
                                       const std::function<bool(const engine::Collider&)>& mayBeMeant = {});
// Where the ray meets the level's plane.
engine::Vector3 CastRayToPlane(const engine::Ray& ray);
// The same for any plane, by default the level's; none when it lies behind the ray or along it.
std::optional<engine::Vector3> FindHitOnPlane(const engine::Ray& ray, engine::Vector3 point = {},
                                              engine::Vector3 normal = {0.0f, 0.0f, 1.0f});

}  // namespace Utils
