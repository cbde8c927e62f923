#pragma once

#include "engine/math/Vector3.h"

class BridgeJoint;

// Where the bridge breaks the rules of building: a joint inside the ground, another object or another joint,
// or an edge through something that blocks it. Such a bridge doesn't count, and its level can't be published.
namespace NodePlacement {

bool IsIllegal();
bool OverlapsOtherJoint(const BridgeJoint& joint);  // lies closer to another joint than they are wide
// Each coordinate is the largest float if there is none.
engine::Vector3 FirstIllegalPosition();

}  // namespace NodePlacement
