#pragma once

#include <string>

#include "bridge/Supplies.h"
#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// The rules for what isn't there yet, which every tool asks in the same way. They change nothing, and answer
// with the one reason against it, as the key of a text: none where it may come.

// Where an edge would end: at a joint, or at a place that gets one.
struct EdgeEnd {
    explicit EdgeEnd(const BridgeJoint& joint);
    explicit EdgeEnd(engine::Vector3 newPlace) : place(newPlace) {}

    engine::Vector3 place;
    const BridgeJoint* joint = nullptr;
    int planned = 0;  // edges that come there before this one
};

// An old edge between the two makes room, and what it has cost counts as free.
const char* WhyNoEdge(const EdgeEnd& a, const EdgeEnd& b, BridgeMaterialType material, Supplies left,
                      const BridgeEdge* replaced = nullptr);

// What stands there already; its joints aside.
const char* WhyNoRoom(engine::Vector3 place);
// `itself` is the joint that would move there.
const char* WhyNoJoint(engine::Vector3 place, const BridgeJoint* itself = nullptr);

std::string SayWhy(const char* reason, BridgeMaterialType material);
