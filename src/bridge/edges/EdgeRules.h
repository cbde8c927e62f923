#pragma once

#include <string>

#include "bridge/Supplies.h"
#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// The rules for new edges and joints, shared by all building tools. Each WhyNo... function returns null if
// the piece is allowed, otherwise the text key of the reason against it. None of them changes anything.

// One end of a planned edge: an existing joint, or a place that would get a new one.
struct EdgeEnd {
    explicit EdgeEnd(const BridgeJoint& joint);
    explicit EdgeEnd(engine::Vector3 newPlace) : place(newPlace) {}

    engine::Vector3 place;
    const BridgeJoint* joint = nullptr;
    int planned = 0;  // further edges planned at this end, which count towards its maximum
};

// `left` is what the player can still spend. If the new edge takes the place of an old one, `replaced`, the
// price and the piece of the old one are available again.
const char* WhyNoEdge(const EdgeEnd& a, const EdgeEnd& b, BridgeMaterialType material, Supplies left,
                      const BridgeEdge* replaced = nullptr);

// Why no joint fits there because of the level: ground, an obstacle, or the edge of the world. Other joints
// are ignored.
const char* WhyNoRoom(engine::Vector3 place);
// Like WhyNoRoom, but also considers other joints. `itself` is the joint that would move there, if any.
const char* WhyNoJoint(engine::Vector3 place, const BridgeJoint* itself = nullptr);

// The text for the player. `material` is that of the refused edge, or INVALID if the reason is about no edge.
std::string SayWhy(const char* reason, BridgeMaterialType material);
