/*
 * Answers ray, sphere and box queries by a linear pass over two global lists, which Add() and
 * Remove() maintain. Queries for a single result go through FindNearest(), which shortens the
 * reach with each hit it accepts; those that fill a span go through Collect(), which keeps list
 * order. Both hand the collider and a result slot to a small test that does the geometry. Nothing
 * here locks, so queries and changes to the lists must not overlap on different threads.
 */
#include "engine/picking/Picking.h"

#include <algorithm>

#include "engine/picking/PolygonCollider2D.h"
#include "engine/scene/SceneObject.h"

namespace engine::Picking {
namespace {

// Solids() and Outlines() return all active colliders of their kind, in the order in which they became
// active.
std::vector<Collider*>& Solids() {
    static std::vector<Collider*> colliders;
    return colliders;
}
std::vector<PolygonCollider2D*>& Outlines() {
    static std::vector<PolygonCollider2D*> colliders;
    return colliders;
}

// Fills `found` with the colliders on these layers that pass the test, until it is full. Returns how many
// there are.
template <class T, class Item, class Test>
size_t Collect(const std::vector<T*>& colliders, uint32_t layers, std::span<Item> found, Test test) {
    size_t count = 0;
    for (T* collider : colliders) {
        // This comes before the test because the test writes to found[count] even when it then
        // fails. An empty span thus gives 0, and the element after the last match may hold
        // leftovers.
        if (count == found.size()) break;
        if ((layers >> collider->Object().layer & 1u) && test(*collider, found[count])) count++;
    }
    return count;
}

template <class Test>
bool FindNearest(uint32_t layers, RayHit& nearest, float reach, Test test) {
    // Clears the caller's hit first, so after a miss its collider is null.
    nearest = {};
    for (Collider* collider : Solids()) {
        RayHit hit{collider, {}, 0.0f};
        if (!(layers >> collider->Object().layer & 1u) || !test(*collider, reach, hit)) continue;
        // The test still accepts a hit exactly at `reach`, so this line lets the earlier collider
        // win a tie. With hits at 8, 5 and 5, the second replaces the first and the third is
        // dropped.
        if (nearest.collider && hit.distance >= nearest.distance) continue;
        nearest = hit;
        reach = hit.distance;
    }
    return nearest.collider != nullptr;
}

bool Hit(const Collider& collider, const Ray& ray, float reach, RayHit& hit) {
    if (!collider.IsHitBy(ray, reach, hit.distance)) return false;
    hit.point = ray.origin + ray.direction * hit.distance;
    return true;
}

// Moves the sphere forward in steps. Each step is the distance to the collider's closest point, so the sphere
// can't pass through the collider. A sphere that touches it at the start is no hit.
bool HitBySphere(const Collider& collider, const Ray& ray, float radius, float reach, RayHit& hit) {
    constexpr int MaxSteps = 100;
    constexpr float Touching = 1e-4f;
    float flown = 0.0f;
    for (int step = 0; step < MaxSteps; step++) {
        const Vector3 center = ray.origin + ray.direction * flown;
        hit.point = collider.ClosestPoint(center);
        const float gap = Distance(hit.point, center) - radius;
        hit.distance = flown;
        // With radius 1 and a surface 10 ahead, step 0 finds a gap of 9 and step 1 a gap of 0, a
        // hit at distance 9. That is how far the center moved, not the distance to hit.point.
        if (gap <= Touching) return step > 0;
        flown += gap;
        if (flown > reach) return false;
    }
    // A sphere that is still closing in after MaxSteps counts as a miss.
    return false;
}

// Hit distances and `reach` are lengths only if the direction has length 1; HitBySphere() and
// SphereCollider::IsHitBy() depend on it.
Ray Normalized(const Ray& ray) {
    return {ray.origin, ray.direction.Normalized()};
}

}  // namespace

bool CastRay(const Ray& ray, RayHit& hit, uint32_t layers, float reach) {
    const Ray unit = Normalized(ray);
    return FindNearest(layers, hit, reach, [&](const Collider& collider, float nearer, RayHit& found) {
        return Hit(collider, unit, nearer, found);
    });
}

size_t CastRay(const Ray& ray, std::span<RayHit> hits, uint32_t layers, float reach) {
    const Ray unit = Normalized(ray);
    // Every collider is tested with the full reach, so the hits aren't sorted by distance.
    return Collect(Solids(), layers, hits, [&](Collider& collider, RayHit& hit) {
        hit.collider = &collider;
        return Hit(collider, unit, reach, hit);
    });
}

bool CastSphere(const Ray& ray, float radius, RayHit& hit, uint32_t layers, float reach) {
    const Ray unit = Normalized(ray);
    return FindNearest(layers, hit, reach, [&](const Collider& collider, float nearer, RayHit& found) {
        return HitBySphere(collider, unit, radius, nearer, found);
    });
}

size_t FindInSphere(Vector3 center, float radius, std::span<Collider*> found, uint32_t layers) {
    return Collect(Solids(), layers, found, [&](Collider& collider, Collider*& item) {
        item = &collider;
        return (collider.ClosestPoint(center) - center).LengthSquared() <= radius * radius;
    });
}

size_t FindInBox(Vector3 center, Vector3 extents, Quaternion rotation, std::span<Collider*> found,
                 uint32_t layers) {
    const ConvexShape box = ConvexShape::FromBox(center, extents, rotation);
    return Collect(Solids(), layers, found, [&](Collider& collider, Collider*& item) {
        item = &collider;
        return collider.Touches(box);
    });
}

size_t CastRay(Vector2 origin, Vector2 direction, std::span<PolygonCollider2D*> found, uint32_t layers,
               float reach) {
    // The direction is passed on as it is, because the collider normalizes it and gives (0, 0) a
    // meaning of its own.
    return Collect(Outlines(), layers, found, [&](PolygonCollider2D& collider, PolygonCollider2D*& item) {
        item = &collider;
        float distance = 0.0f;
        return collider.IsHitBy(origin, direction, reach, distance);
    });
}

void Add(Collider& collider) {
    Solids().push_back(&collider);
}
void Remove(Collider& collider) {
    // The binary search needs the list in ascending order of Serial(), although Add() just
    // appends. The comparison of addresses makes removing an unlisted collider do nothing.
    const auto found = std::ranges::lower_bound(Solids(), collider.Serial(), {}, &Collider::Serial);
    if (found != Solids().end() && *found == &collider) Solids().erase(found);
}
void Add(PolygonCollider2D& collider) {
    Outlines().push_back(&collider);
}
void Remove(PolygonCollider2D& collider) {
    std::erase(Outlines(), &collider);
}
// This is the live list, so adding or removing a collider while looping over it invalidates the
// loop's iterators.
const std::vector<Collider*>& Colliders() {
    return Solids();
}

}  // namespace engine::Picking
