/*
 * After each fixed update of the world, draws every node again at the place where the step has
 * left it.
 */
#include "dev/viewers/NodeViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(NodeViewer)

void NodeViewer::AfterWorldFixedUpdate() {
    GlDrawer::SetColor(Colors::White);
    for (const World::NodePtr& node : World::instance()->nodeHandles) {
        const Kelo::Physics::ShapeHandleIndex shape = node->shapeHandleIndex;
        // A node without a valid shape handle has no radius to read, so its circle gets a radius
        // of 0.1.
        GlDrawer::DrawCircle(At(node->pos()), shape.isValid() ? shape.Get().shape->radius : 0.1f, 0.0f);
    }
}

}  // namespace KeloPhysics::Viewers
