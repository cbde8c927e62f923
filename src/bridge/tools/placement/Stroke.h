#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// What letting go of the pen would do, worked out once a frame. All that the player sees, reads and hears of
// it comes from here, and the release carries it out.
struct Stroke {
    Stroke() = default;
    Stroke(BridgeJoint& start, BridgeMaterialType material);  // not drawn yet

    engine::Ref<BridgeJoint> start;
    BridgeMaterialType material = BridgeMaterialType::INVALID;
    engine::Vector3 aim;            // where the pen points, within its reach
    engine::Vector3 end;            // of the piece
    bool isStill = true;            // the pen hasn't left its start, so nothing comes
    const char* refusal = nullptr;  // why nothing can come, as the key of a text

    bool isDrawnIn = false;            // by the placed arc or an edge, a little beside the aim
    engine::Ref<BridgeJoint> joint;    // at the end; without one the stroke makes one
    engine::Ref<BridgeEdge> replaced;  // by the piece
    bool isThere = false;              // just that piece: only the pen goes on, to its other end
    engine::Ref<BridgeEdge> cut;       // in two, by the new joint
    engine::Ref<BridgeEdge> uncut;     // for want of a piece: the new joint lies loose on it
    engine::Ref<BridgeJoint> missed;   // below the pointer, but out of reach

    // Between the new joint and these a triangle closes by itself, or would.
    std::vector<engine::Ref<BridgeJoint>> closing, staysOpen;
    const char* whyOpen = nullptr;

    bool Comes() const { return !isStill && !refusal; }
    bool TakesPenOn() const { return Comes() || isThere; }
};

// `below` is the joint below the pointer, if there is one.
Stroke PlanStroke(BridgeJoint& start, BridgeJoint* below);
