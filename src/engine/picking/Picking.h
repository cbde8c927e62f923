#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "engine/picking/Collider.h"

namespace engine {

class PolygonCollider2D;

// Questions to all colliders that are on, in the order in which they were switched on. The answers go into
// the caller's buffer, and the result is how many there are; what doesn't fit is left out. Layers are given
// as bits.
namespace Picking {

inline constexpr uint32_t AllLayers = ~0u;
inline constexpr float Unlimited = std::numeric_limits<float>::max();

// The nearest one; among equals the first.
bool CastRay(const Ray& ray, RayHit& hit, uint32_t layers = AllLayers, float reach = Unlimited);
size_t CastRay(const Ray& ray, std::span<RayHit> hits, uint32_t layers = AllLayers, float reach = Unlimited);
// A ball that flies along the ray; what it touches at its start is not hit.
bool CastSphere(const Ray& ray, float radius, RayHit& hit, uint32_t layers = AllLayers,
                float reach = Unlimited);
size_t FindInSphere(Vector3 center, float radius, std::span<Collider*> found, uint32_t layers = AllLayers);
size_t FindInBox(Vector3 center, Vector3 extents, Quaternion rotation, std::span<Collider*> found,
                 uint32_t layers = AllLayers);

// The flat ones. A direction of (0, 0) finds those that contain the point.
size_t CastRay(Vector2 origin, Vector2 direction, std::span<PolygonCollider2D*> found,
               uint32_t layers = AllLayers, float reach = Unlimited);

// For the colliders themselves.
void Add(Collider& collider);
void Remove(Collider& collider);
void Add(PolygonCollider2D& collider);
void Remove(PolygonCollider2D& collider);
const std::vector<Collider*>& Colliders();

}  // namespace Picking
}  // namespace engine
