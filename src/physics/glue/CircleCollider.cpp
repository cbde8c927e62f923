/*
 * Draws a closed loop of lines through the object's children, with a circle around each.
 */
#include "physics/glue/CircleCollider.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/shapes/SurfaceMaterial.h"

namespace KeloPhysics::Scene {

using Viewers::GlDrawer;

FIELDS_OF(CircleCollider, radius, physicsMaterial, collisionGroup, collisionLayer)

void CircleCollider::DrawGizmos() const {
    const std::vector<engine::SceneObject*>& discs = Object().Children();
    if (discs.empty()) return;
    const engine::Vector3 scale = GetTransform().Scale();
    // The largest axis counts, so an uneven scale still gives a round disc: radius 0.5 with scale
    // (1, 3, 2) is drawn as 1.5.
    const float drawnRadius = radius * std::max({scale.x, scale.y, scale.z});
    GlDrawer::SetColor(engine::Color::White());
    // Starting at the last child makes the first line close the loop.
    engine::Vector3 previous = discs.back()->transform.Position();
    for (const engine::SceneObject* disc : discs) {
        const engine::Vector3 center = disc->transform.Position();
        GlDrawer::DrawLine(previous, center);
        GlDrawer::DrawCircle(center, drawnRadius, 0.0f);
        previous = center;
    }
}

}  // namespace KeloPhysics::Scene
