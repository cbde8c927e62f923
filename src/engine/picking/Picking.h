#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "engine/picking/Collider.h"

namespace engine {

class PolygonCollider2D;

// Finds active colliders. Functions that fill a span return the number of colliders in it, in the order in
// which they became active; further ones are left out when it is full. `layers` is a bit mask. `reach` is the
// largest distance.
namespace Picking {

inline constexpr uint32_t AllLayers = ~0u;
inline constexpr float Unlimited = std::numeric_limits<float>::max();

// Finds the nearest collider. If two have the same distance, the first one counts.
bool CastRay(const Ray& ray, RayHit& hit, uint32_t layers = AllLayers, float reach = Unlimited);
size_t CastRay(const Ray& ray, std::span<RayHit> hits, uint32_t layers = AllLayers, float reach = Unlimited);
// Moves a sphere along the ray and finds what it touches first. Colliders that it touches at the start are
// ignored.
bool CastSphere(const Ray& ray, float radius, RayHit& hit, uint32_t layers = AllLayers,
                float reach = Unlimited);
size_t FindInSphere(Vector3 center, float radius, std::span<Collider*> found, uint32_t layers = AllLayers);
size_t FindInBox(Vector3 center, Vector3 extents, Quaternion rotation, std::span<Collider*> found,
                 uint32_t layers = AllLayers);

// Finds 2D outlines. With a direction of (0, 0), these are the outlines that contain the point.
size_t CastRay(Vector2 origin, Vector2 direction, std::span<PolygonCollider2D*> found,
               uint32_t layers = AllLayers, float reach = Unlimited);

// Called by the colliders when they become active or inactive.
void Add(Collider& collider);
void Remove(Collider& collider);
void Add(PolygonCollider2D& collider);
void Remove(PolygonCollider2D& collider);
const std::vector<Collider*>& Colliders();

}  // namespace Picking
}  // namespace engine
