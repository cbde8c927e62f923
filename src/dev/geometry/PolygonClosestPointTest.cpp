/*
 * Collects the triggers that have shapes and compares them in pairs, taking the first shape of
 * each. The results come back in the coordinates of each polygon and are moved into the world for
 * drawing.
 */
#include "dev/geometry/PolygonClosestPointTest.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/glue/Trigger.h"
#include "physics/glue/TriggerComponent.h"
#include "physics/math/shapes/PolygonIntersection.h"

namespace KeloPhysics {

using Kelo::Physics::Gameplay::Trigger;

FIELDS_OF(PolygonClosestPointTest, customShapes)

namespace {

void DrawClosestPoints(const Trigger& a, const Trigger& b) {
    using namespace Viewers;
    const auto closest = Kelo::Collide::PolygonIntersection::CalcClosestPoint(
        {a.shapes.front(), a.t2, b.shapes.front(), b.t2});
    // Each point needs the transform of its own trigger.
    const Vec2 point0 = a.t2 * closest.pointInLocalA, point1 = b.t2 * closest.pointInLocalB;
    GlDrawer::SetColor(Colors::White);
    GlDrawer::DrawCross(At(point0), 0.2f, 0.0f);
    GlDrawer::SetColor(Colors::Red);
    GlDrawer::DrawCross(At(point1), 0.2f, 0.0f);
    GlDrawer::DrawLine(At(point0), At(point1), Colors::Green);
    // A direction is rotated but not shifted; the blue line shows it at half its length.
    GlDrawer::DrawLine(At(point0), At(point0 + a.t2.rotation * closest.normalInLocalA * 0.5f), Colors::Blue);
}

}  // namespace

void PolygonClosestPointTest::DrawContactPoints() const {
    std::vector<const Trigger*> triggers;
    // Entries without a shape are left out here, because DrawClosestPoints calls front() without a
    // check.
    for (const auto& shape : customShapes)
        if (shape && shape->trigger && !shape->trigger->shapes.empty())
            triggers.push_back(shape->trigger.get());
    // Starting at i + 1 takes each pair once and no shape with itself: three shapes give 0-1, 0-2
    // and 1-2.
    for (size_t i = 0; i < triggers.size(); i++)
        for (size_t j = i + 1; j < triggers.size(); j++) DrawClosestPoints(*triggers[i], *triggers[j]);
}

}  // namespace KeloPhysics
