#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// What would happen if the player released the pen now (BridgeJointPlacement, the tool that draws edges).
// This is worked out in each frame without changing the bridge. The preview and its texts show it to the
// player, and BridgeJointPlacement::Build carries it out.
struct Stroke {
    Stroke() = default;
    Stroke(BridgeJoint& start, BridgeMaterialType material);  // nothing is drawn yet

    engine::Ref<BridgeJoint> start;
    BridgeMaterialType material = BridgeMaterialType::INVALID;
    engine::Vector3 aim;            // where the pen points, within the maximum length
    engine::Vector3 end;            // end of the new edge
    bool isStill = true;            // the pen hasn't left its start, so nothing is built
    const char* refusal = nullptr;  // text key of the reason why nothing can be built

    bool isSnapped = false;            // the end snaps to the traced arc or to an edge near the aim
    engine::Ref<BridgeJoint> joint;    // existing joint at the end; if null, a new one is created
    engine::Ref<BridgeEdge> replaced;  // existing edge that gets deleted for the new one
    bool existsAlready = false;  // the same edge exists: nothing is built, but the pen moves to its other end
    engine::Ref<BridgeEdge> cut;    // existing edge that the new joint cuts in two
    engine::Ref<BridgeEdge> uncut;  // edge that would be cut if the player had one more piece of its material
    // Joint under the pointer that is out of reach, unless an automatic edge leads on to it.
    engine::Ref<BridgeJoint> missed;

    // Automatic edges will connect the new joint with those in `closing`. With those in `staysOpen` they
    // would, if something didn't prevent it: `whyOpen` is the text key of the first reason.
    std::vector<engine::Ref<BridgeJoint>> closing, staysOpen;
    const char* whyOpen = nullptr;

    // Whether a release builds an edge.
    bool BuildsEdge() const { return !isStill && !refusal; }
    // How many pieces of a material a release uses up.
    int CountPieces(BridgeMaterialType counted) const;
    // Whether a release moves the pen to the end of the stroke, so that the player can draw on from there.
    bool MovesPen() const { return BuildsEdge() || existsAlready; }
};

// Works out the stroke from the selected joint to the pointer, or to the joint under it. While the pen is
// idle, a release builds nothing, wherever the pointer is.
Stroke PlanStroke(bool isIdle);
