/*
 * Compares two ways of finding the closest points of two segments by drawing both results over
 * each other. Both write into the same `gap`, so each result must be drawn before the next
 * calculation replaces it.
 */
#include "dev/geometry/SegmentCollisionTest.h"

#include <cmath>

#include "dev/geometry/PlacedSegment.h"
#include "engine/content/FieldValues.h"
#include "physics/collision/ProcessCollision.h"

namespace KeloPhysics {

FIELDS_OF(SegmentCollisionTest, start0, end0, start1, end1)

void SegmentCollisionTest::OnDrawGizmos() {
    using namespace Viewers;
    const auto a = PlacedSegment::Between(start0, end0), b = PlacedSegment::Between(start1, end1);
    if (!a || !b) return;
    a->Draw(Colors::White);
    b->Draw(Colors::White);

    // The lambdas below hold a reference to this and so see the latest result.
    PlacedSegment gap;
    const auto drawGap = [&gap](engine::Color color, float radius) {
        GlDrawer::SetColor(color);
        for (const Vec2 end : {gap.start, gap.end}) GlDrawer::DrawCircle(At(end), radius, 0.0f);
        gap.Draw(color);
    };
    ProcessCollision::CalcClosestPoint_older_unused(a->start, a->end, b->start, b->end, gap.start, gap.end);
    drawGap(Colors::Red, 0.05f);
    ProcessCollision::CalcClosestPoint_Approx(a->start, a->Direction(), a->Length(), b->start, b->Direction(),
                                              b->Length(), gap.start, gap.end);
    // The smaller circles leave the red ones visible where both results agree.
    drawGap(Colors::Green, 0.03f);

    const auto markIfPerpendicular = [&gap](Vec2 point, const PlacedSegment& segment) {
        // The dot product of two unit directions is the cosine of their angle, which is 0 at a
        // right angle. By now `gap` holds the approximate result.
        if (std::fabs(Dot(gap.Direction(), segment.Direction())) < 1e-6f)
            GlDrawer::DrawWireSquareXY(At(point), {0.2f, 0.2f});
    };
    GlDrawer::SetColor(Colors::Blue);
    markIfPerpendicular(gap.start, *a);
    markIfPerpendicular(gap.end, *b);
}

}  // namespace KeloPhysics
