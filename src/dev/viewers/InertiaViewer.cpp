/*
 * Draws a cube at each body's center of mass, turned with the body and sized by how its mass is
 * spread.
 */
#include "dev/viewers/InertiaViewer.h"

#include <cmath>

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/math/Transform3.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(InertiaViewer)

void InertiaViewer::AfterWorldFixedUpdate() {
    for (const auto& body : World::instance()->bodies) {
        const Kelo::Physics::Solver::Motion& motion = body->motion();
        // Such a body can't turn, and the division below would be by zero.
        if (motion.invInertia == 0.0f) continue;
        // This is the root of inertia over mass, written with the inverses: mass 2 and inertia 8
        // give sqrt(0.5 / 0.125) = 2.
        const float side = std::sqrt(motion.invMass / motion.invInertia);
        GlDrawer::SetColor(Colors::Magenta);
        GlDrawer::DrawWireCube(At(motion.com, -1.0f), body->discreteTransform().rotation, {side, side, side});
    }
}

}  // namespace KeloPhysics::Viewers
