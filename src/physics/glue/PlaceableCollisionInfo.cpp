/*
 * Builds one body from the splines on its object, then either switches it on, so that it joins the
 * world, or reduces it to plain shapes and discards it. Both paths share BuildBody, so build mode
 * tests the same outlines that would be simulated.
 */
#include "physics/glue/PlaceableCollisionInfo.h"

#include "engine/content/FieldValues.h"
#include "engine/math/SplineCurve.h"
#include "physics/glue/SplineToPolygonCollider.h"

namespace KeloPhysics::Scene {

FIELDS_OF(PlaceableCollisionInfo, layer)

engine::SceneObject* PlaceableCollisionInfo::BuildBody() const {
    std::vector<engine::SplineCurve*> splines;
    for (engine::Component* component : Object().Components())
        if (auto* spline = dynamic_cast<engine::SplineCurve*>(component)) splines.push_back(spline);
    return SplineToPolygonCollider::BuildRigidBodyFromSplines(splines, layer, isFlipped);
}

void PlaceableCollisionInfo::OnAddedToWorld() {
    // Null if the object has no spline.
    if (engine::SceneObject* body = BuildBody()) body->SetActive(true);
}

std::vector<PolygonShape> PlaceableCollisionInfo::CreatePolygonShapes_ForBuildMode() {
    return SplineToPolygonCollider::ExtractPolygonShapes(BuildBody());
}

}  // namespace KeloPhysics::Scene
