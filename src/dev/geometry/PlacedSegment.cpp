/*
 * Makes flat segments from the present positions of scene objects, leaving out the depth.
 */
#include "dev/geometry/PlacedSegment.h"

#include "engine/scene/SceneObject.h"

namespace KeloPhysics {

std::optional<PlacedSegment> PlacedSegment::Between(const engine::SceneObject* start,
                                                    const engine::SceneObject* end) {
    if (!start || !end) return std::nullopt;
    return PlacedSegment{start->transform.Position().XY(), end->transform.Position().XY()};
}

// The size is checked before indexing, and objects after the second are ignored.
std::optional<PlacedSegment> PlacedSegment::Of(const Ends& ends) {
    return ends.size() < 2 ? std::nullopt : Between(ends[0], ends[1]);
}

}  // namespace KeloPhysics
