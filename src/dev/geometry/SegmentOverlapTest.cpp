/*
 * Tests two segments, each given by two scene objects, and colors both by the result.
 */
#include "dev/geometry/SegmentOverlapTest.h"

#include "engine/content/FieldValues.h"
#include "physics/math/shapes/SegmentIntersection.h"

namespace KeloPhysics::Test::Visual {

FIELDS_OF(SegmentOverlapTest, segmentA, segmentB)

bool SegmentOverlapTest::TestOverlap() const {
    // A missing end counts as no overlap.
    const auto a = PlacedSegment::Of(segmentA), b = PlacedSegment::Of(segmentB);
    return a && b &&
           SegmentIntersection::Overlap(Segment(a->Length(), 0.0f), a->Pose(), Segment(b->Length(), 0.0f),
                                        b->Pose());
}

void SegmentOverlapTest::OnDrawGizmos() {
    const auto a = PlacedSegment::Of(segmentA), b = PlacedSegment::Of(segmentB);
    // Returning here keeps incomplete segments from being shown in green, as if they had been
    // tested and found apart.
    if (!a || !b) return;
    const engine::Color color = TestOverlap() ? Viewers::Colors::Red : Viewers::Colors::Green;
    a->Draw(color);
    b->Draw(color);
}

}  // namespace KeloPhysics::Test::Visual
