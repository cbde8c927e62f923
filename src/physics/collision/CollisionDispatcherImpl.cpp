/*
 * Fills a table, indexed by two shape kinds, with the routine that finds their contacts. The
 * constructor names a pairing in one order only, and registration stores it for both, so a lookup
 * works either way round.
 */
#include "physics/collision/CollisionDispatcherImpl.h"

#include "physics/collision/CollidePolygon.h"
#include "physics/collision/ProcessCollision.h"

namespace KeloPhysics {

CollisionDispatcherImpl::CollisionDispatcherImpl() {
    using enum Shape::Type;
    RegisterHandler(Polygon, Polygon, EntityTypes::BodyBody, CollidePolygon::Collide_PolygonPolygon);
    RegisterHandler(Polygon, Segment, EntityTypes::BodyEdge, CollidePolygon::Collide_PolygonSegment);
    RegisterHandler(Polygon, Circle, EntityTypes::BodyNode, CollidePolygon::Collide_PolygonCircle);
    RegisterHandler(Segment, Circle, EntityTypes::EdgeNode, ProcessCollision::Collide_SegmentCircle);
    RegisterHandler(Segment, Segment, EntityTypes::EdgeEdge, ProcessCollision::Collide_SegmentSegment);
    NotHandling(Circle, Circle);  // nodes of the bridge never touch each other
}

void CollisionDispatcherImpl::RegisterHandler(Shape::Type a, Shape::Type b, EntityTypes entityTypes,
                                              CollisionHandler handler) {
    // The reversed entry must be written first. For two shapes of one kind, both lines write the
    // same entry, and the second leaves isReversed false. For Polygon and Circle, looking up
    // (Circle, Polygon) gives true.
    handlers[size_t(b)][size_t(a)] = {handler, entityTypes, true};
    handlers[size_t(a)][size_t(b)] = {handler, entityTypes, false};
}

void CollisionDispatcherImpl::NotHandling(Shape::Type a, Shape::Type b) {
    handlers[size_t(a)][size_t(b)] = handlers[size_t(b)][size_t(a)] = {};
}

}  // namespace KeloPhysics
