#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

// Contacts of rigid bodies. A pair remembers up to two of its features, so that a body that lies on a side
// rests on both ends of it and doesn't rock.
namespace KeloPhysics::CollidePolygon {

void Collide_PolygonPolygon(const HandlerInput& input, HandlerOutput& output);
void Collide_PolygonSegment(const HandlerInput& input, HandlerOutput& output);
void Collide_PolygonCircle(const HandlerInput& input, HandlerOutput& output);

}  // namespace KeloPhysics::CollidePolygon
