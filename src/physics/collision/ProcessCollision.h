#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

// Finds the contacts between road pieces and joints, such as debris. Each pair has one contact point.
namespace KeloPhysics::ProcessCollision {

void Collide_CircleCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentCircle(const HandlerInput& input, HandlerOutput& output);
void Collide_SegmentSegment(const HandlerInput& input, HandlerOutput& output);

// The CalcClosestPoint functions find the closest points of two segments, and return where on each segment
// they lie, from 0 to 1. CalcClosestPoint_Approx uses the arithmetic of the contacts.
// CalcClosestPoint_older_unused is also exact for nearly parallel segments, and only there for comparison.
Vec2 CalcClosestPoint_Approx(Vec2 start0, Vec2 dir0, float len0, Vec2 start1, Vec2 dir1, float len1,
                             Vec2& closest0, Vec2& closest1);
Vec2 CalcClosestPoint_older_unused(Vec2 start0, Vec2 end0, Vec2 start1, Vec2 end1, Vec2& closest0,
                                   Vec2& closest1);
// How to part two segments that cross at the fractions t0 and t1 of their lengths: the segment whose end is
// nearer to the crossing moves back across the other one, along `normal`. `distance` becomes how far that is,
// as a negative number.
void CalcSeparatingNormal_Approx(Vec2 dir0, float len0, float t0, Vec2 dir1, float len1, float t1,
                                 Vec2& normal, float& distance);

}  // namespace KeloPhysics::ProcessCollision
