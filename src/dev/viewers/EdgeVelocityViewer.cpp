/*
 * Labels each edge with the speed of its middle, taken from the solver state of its two nodes, and
 * places the text a little above that middle. Nothing is shown while there is no world.
 */
#include "dev/viewers/EdgeVelocityViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "foundation/NumberFormat.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(EdgeVelocityViewer)

void EdgeVelocityViewer::Enabled() {
    LabelViewer::Enabled();
    DrawGuiTextUtil::InitGuiStyle(Colors::Grey.WithAlpha(0.3f), 24);
}

void EdgeVelocityViewer::OnGUI(engine::Painter& painter) {
    const World* world = World::instance();
    if (!world) return;
    for (const World::EdgePtr& edge : world->edgeHandles) {
        const auto &a = edge->node0->solverNode(), &b = edge->node1->solverNode();
        // The solver's velocities are distances per step. If the nodes move 0.1 and 0.3 the same
        // way in a step of 0.02 s, the speed is 0.4 * 0.5 / 0.02 = 10. Opposite velocities cancel
        // out, so an edge that spins about its middle counts as still.
        const float speed = ((a.vel + b.vel) * (0.5f / world->settings.deltaTimeForVelocityEdge)).magnitude();
        if (speed > 0.1f)
            DrawGuiTextUtil::DisplayGuiLabel_Slow(painter,
                                                  At((a.pos + b.pos) * 0.5f + Kelo::Math::Vec2(0.0f, 0.3f)),
                                                  "vel: " + FormatDecimals(speed, 0));
    }
}

}  // namespace KeloPhysics::Viewers
