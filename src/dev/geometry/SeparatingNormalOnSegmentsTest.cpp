/*
 * Finds the direction that separates two segments and draws it at the closest point of the first.
 * While they are apart, the gap between the closest points gives both normal and distance;
 * otherwise a second calculation supplies them.
 */
#include "dev/geometry/SeparatingNormalOnSegmentsTest.h"

#include "engine/content/FieldValues.h"
#include "physics/collision/ProcessCollision.h"

namespace KeloPhysics::Test::Visual {

FIELDS_OF(SeparatingNormalOnSegmentsTest, segmentA, segmentB)

auto SeparatingNormalOnSegmentsTest::TestSeparatingNormal() const -> std::optional<Separation> {
    const auto a = PlacedSegment::Of(segmentA), b = PlacedSegment::Of(segmentB);
    if (!a || !b) return std::nullopt;
    PlacedSegment gap;
    // The returned pair goes on to the second calculation, x with the first segment and y with the
    // second.
    const Vec2 t = ProcessCollision::CalcClosestPoint_Approx(a->start, a->Direction(), a->Length(), b->start,
                                                             b->Direction(), b->Length(), gap.start, gap.end);
    Separation found{gap.start, gap.Direction(), gap.Length()};
    // A gap of almost no length has no usable direction, so normal and distance are replaced.
    if (found.distance <= 1e-6f)
        ProcessCollision::CalcSeparatingNormal_Approx(a->Direction(), a->Length(), t.x, b->Direction(),
                                                      b->Length(), t.y, found.normal, found.distance);
    return found;
}

void SeparatingNormalOnSegmentsTest::OnDrawGizmos() {
    using namespace Viewers;
    const auto found = TestSeparatingNormal();
    if (!found) return;
    // A length is not negative, so red can come only from the second calculation.
    for (const auto* ends : {&segmentA, &segmentB})
        PlacedSegment::Of(*ends)->Draw(found->distance < 0.0f ? Colors::Red : Colors::Green);
    GlDrawer::SetColor(Colors::Blue);
    GlDrawer::DrawCircle(At(found->point), 0.05f, 0.0f);
    GlDrawer::DrawLine(At(found->point), At(found->point + found->normal * 0.1f));
}

}  // namespace KeloPhysics::Test::Visual
