#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

// Contacts among bridge pieces and debris. A pair has one contact point.
namespace KeloPhysics::ProcessCollision {

void Collide_CircleCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentSegment(const HandlerInput& input, HandlerOutput& output);

}  // namespace KeloPhysics::ProcessCollision
