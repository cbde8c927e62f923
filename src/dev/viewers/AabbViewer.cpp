/*
 * Takes the swept boxes in the world's broadphase region from the broadphase that has just run,
 * collects them in a member list and hands that to Draw, which outlines each one in the XY plane.
 */
#include "dev/viewers/AabbViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/collision/OneAxisSweepAndPrune.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(AabbViewer, drawBoxes)

void AabbViewer::AfterBroadphase(const OneAxisSweepAndPrune& broadphase) {
    broadphase.GetSweptBoxes(World::instance()->BroadphaseRegion(), m_Boxes);
    Draw(m_Boxes);
}

void AabbViewer::Draw(std::span<const Aabb> aabbs) const {
    GlDrawer::SetColor(Colors::Blue);
    if (!drawBoxes) return;
    for (const Aabb& box : aabbs) GlDrawer::DrawWireSquareXY(At(box.center()), At(box.size()));
}

}  // namespace KeloPhysics::Viewers
