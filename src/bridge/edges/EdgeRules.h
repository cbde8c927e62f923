#pragma once

#include <string>

#include "bridge/RemainingBudget.h"
#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// The rules for new edges and joints, shared by all building tools. Each Find...FailureReason returns null if
// the piece is allowed, otherwise the text key of the reason against it.

// One end of a planned edge: an existing joint, or the position of a new one.
struct EdgeEnd {
    explicit EdgeEnd(const BridgeJoint& joint);
    explicit EdgeEnd(engine::Vector3 newPosition) : position(newPosition) {}

    engine::Vector3 position;
    const BridgeJoint* joint = nullptr;
    int planned = 0;  // further edges planned at this end, which count towards its maximum
};

// `left` is what the player can still spend. The edge `replaced` is refunded first.
const char* FindEdgeFailureReason(const EdgeEnd& a, const EdgeEnd& b, BridgeMaterialType material,
                                  RemainingBudget left, const BridgeEdge* replaced = nullptr);

// Why no joint fits there because of the level: ground, an obstacle, or the edge of the world. Other joints
// are ignored.
const char* FindLocationFailureReason(engine::Vector3 position);
// Like FindLocationFailureReason, but also considers other joints. `moved` is the joint that would move
// there, if any.
const char* FindJointFailureReason(engine::Vector3 position, const BridgeJoint* moved = nullptr);

// The text for the player. `material` is that of the edge, or INVALID if the reason is about no edge.
std::string DescribeFailureReason(const char* reason, BridgeMaterialType material);
