/*
 * Draws the outlines of collision shapes after each world step, first those of bodies and then
 * those of triggers. A body's shapes are reached through handles that have their own transforms,
 * while a trigger holds its polygons itself, with one transform for them all.
 */
#include "dev/viewers/ShapeViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/Trigger.h"
#include "physics/glue/TriggerManager.h"
#include "physics/math/shapes/PolygonShape.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(ShapeViewer)

void ShapeViewer::AfterWorldFixedUpdate() {
    for (const auto& body : World::instance()->bodies) {
        for (const Kelo::Physics::ShapeHandleIndex index : body->_shapeHandleIndices) {
            const Kelo::Physics::ShapeHandle& handle = index.Get();
            // The cast is valid only because of this check; shapes of other types are left out.
            if (handle.shape->type == Shape::Type::Polygon)
                static_cast<const PolygonShape&>(*handle.shape).DrawGizmos(handle.t2);
        }
    }
    for (const auto* trigger : Kelo::Physics::Gameplay::TriggerManager::instance().triggers)
        for (const PolygonShape& shape : trigger->shapes) shape.DrawGizmos(trigger->t2, Colors::Blue, false);
}

}  // namespace KeloPhysics::Viewers
