#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

// Contacts among bridge pieces and debris. A pair has one contact point.
namespace KeloPhysics::ProcessCollision {

void Collide_CircleCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentSegment(const HandlerInput& input, HandlerOutput& output);

// Both give the closest points as shares of the lengths. The first is what contacts use; the second is exact
// also for lines that are nearly parallel, to measure it against.
Vec2 CalcClosestPoint_Approx(Vec2 start0, Vec2 dir0, float len0, Vec2 start1, Vec2 dir1, float len1,
                             Vec2& closest0, Vec2& closest1);
Vec2 CalcClosestPoint_older_unused(Vec2 start0, Vec2 end0, Vec2 start1, Vec2 end1, Vec2& closest0,
                                   Vec2& closest1);
// For segments that cross at these shares: the one that is crossed nearer to its own end is pushed out across
// the other. The distance is negative.
void CalcSeparatingNormal_Approx(Vec2 dir0, float len0, float t0, Vec2 dir1, float len1, float t1,
                                 Vec2& normal, float& distance);

}  // namespace KeloPhysics::ProcessCollision
