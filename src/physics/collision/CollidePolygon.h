#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

// Finds the contacts of rigid bodies, whose shapes are polygons. A body that lies on a side has to rest on
// both ends of that side, or it would rock. But at any moment, only one end is nearest. So a pair remembers
// up to two features (which corner touched which side) and makes a contact point for each.
namespace KeloPhysics::CollidePolygon {

void Collide_PolygonPolygon(const HandlerInput& input, HandlerOutput& output);
void Collide_PolygonSegment(const HandlerInput& input, HandlerOutput& output);
void Collide_PolygonCircle(const HandlerInput& input, HandlerOutput& output);

}  // namespace KeloPhysics::CollidePolygon
