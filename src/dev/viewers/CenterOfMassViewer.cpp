/*
 * Goes over the world's body states and draws two lines from each center of mass, the body's right
 * axis in red and its up axis in green.
 */
#include "dev/viewers/CenterOfMassViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(CenterOfMassViewer)

void CenterOfMassViewer::AfterWorldFixedUpdate() {
    for (const RigidbodyState& body : World::instance()->bodyStates) {
        // The depth is set only here, as the axes are added as offsets.
        const engine::Vector3 center = At(body.motion.com, -1.0f);
        GlDrawer::DrawLine(center, center + At(body.t2.right()), Colors::Red);
        GlDrawer::DrawLine(center, center + At(body.t2.up()), Colors::Green);
    }
}

}  // namespace KeloPhysics::Viewers
