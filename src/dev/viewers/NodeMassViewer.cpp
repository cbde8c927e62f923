/*
 * Writes its mass next to each node of the world that isn't an anchor. The nodes are read anew
 * each time the GUI is painted, so the labels follow them.
 */
#include "dev/viewers/NodeMassViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "foundation/NumberFormat.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(NodeMassViewer, fontSize, backgroundColor)

void NodeMassViewer::Enabled() {
    LabelViewer::Enabled();
    OnValidate();
}

void NodeMassViewer::OnGUI(engine::Painter& painter) {
    const World* world = World::instance();
    // The GUI can be painted while no world exists.
    if (!world) return;
    // These labels go 0.3 below the node, whereas EdgeVelocityViewer puts its own 0.3 above the
    // middle of the edge.
    for (const World::NodePtr& node : world->nodeHandles)
        if (!node->isAnchor)
            DrawGuiTextUtil::DisplayGuiLabel_Slow(painter,
                                                  At(node->pos() - Kelo::Math::Vec2(0.0f, 0.3f), -1.5f),
                                                  "m: " + FormatDecimals(node->GetMassWhenDynamic(), 2));
}

}  // namespace KeloPhysics::Viewers
