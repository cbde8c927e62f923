/*
 * Hands the surface spline of its object to the terrain builder, then either switches the body on
 * and returns it, or reduces it to shapes for build mode. Both paths pass through BuildBody and so
 * treat flipping and the end at x = 0 alike.
 */
#include "physics/glue/TerrainCollisionInfo.h"

#include "engine/content/FieldValues.h"
#include "engine/math/SplineCurve.h"
#include "physics/glue/SplineToPolygonCollider.h"

namespace KeloPhysics::Scene {

FIELDS_OF(TerrainCollisionInfo, setLastVertexXToZero)

engine::SceneObject* TerrainCollisionInfo::OnAddedToWorld(bool isFlipped) {
    engine::SceneObject* body = BuildBody(isFlipped);
    if (body) body->SetActive(true);
    return body;
}

engine::SceneObject* TerrainCollisionInfo::BuildBody(bool isFlipped) const {
    const auto* surface = Object().Get<engine::SplineCurve>();
    // Both callers accept null: one returns it, the other gets an empty list of shapes.
    if (!surface) return nullptr;
    return &SplineToPolygonCollider::BuildRigidTerrainFromSurfaceSpline(*surface, isFlipped,
                                                                        setLastVertexXToZero);
}

std::vector<PolygonShape> TerrainCollisionInfo::CreatePolygonShapes_ForBuildMode(bool isFlipped) {
    return SplineToPolygonCollider::ExtractPolygonShapes(BuildBody(isFlipped));
}

}  // namespace KeloPhysics::Scene
