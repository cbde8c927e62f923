/*
 * Walks over the world's edges in a single color. The line comes from the positions of the two
 * nodes, but the capsule from the collision shape and its own transform, so a difference between
 * the two becomes visible.
 */
#include "dev/viewers/EdgeViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "foundation/ColorEx.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/math/shapes/Segment.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(EdgeViewer)

namespace {

// The segment lies along its local x axis with the origin in the middle. A circle at each end and
// a line one radius to either side make up the outline.
void DrawCapsule(const Segment& segment, const Transform2& t2) {
    const Vec2 a = t2 * Vec2(-segment.halfLengthX, 0.0f), b = t2 * Vec2(segment.halfLengthX, 0.0f);
    const Vec2 up = t2.up() * segment.radius;
    for (const Vec2 end : {a, b}) GlDrawer::DrawCircle(At(end), segment.radius, 0.0f);
    for (const Vec2 side : {up, -up}) GlDrawer::DrawLine(At(a + side), At(b + side));
}

}  // namespace

void EdgeViewer::AfterWorldFixedUpdate() {
    GlDrawer::SetColor(Common::Extension::ColorEx::lightGray);
    for (const World::EdgePtr& edge : World::instance()->edgeHandles) {
        GlDrawer::DrawLine(At(edge->node0->pos()), At(edge->node1->pos()));
        // Get needs a valid index, and an edge without a shape has none.
        if (!edge->shapeHandleIndex.isValid()) continue;
        const Kelo::Physics::ShapeHandle& handle = edge->shapeHandleIndex.Get();
        // The cast isn't checked and relies on edges having no shape other than a Segment.
        DrawCapsule(static_cast<const Segment&>(*handle.shape), handle.t2);
    }
}

}  // namespace KeloPhysics::Viewers
