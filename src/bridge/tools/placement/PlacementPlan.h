#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// What a release would do now, while the player draws an edge. This is worked out in each frame without
// changing the bridge. The preview and its texts show it to the player, and BridgeJointPlacement::Build
// carries it out.
struct PlacementPlan {
    PlacementPlan() = default;
    PlacementPlan(BridgeJoint& start, BridgeMaterialType material);  // nothing is drawn yet

    engine::Ref<BridgeJoint> start;
    BridgeMaterialType material = BridgeMaterialType::INVALID;
    engine::Vector3 aim;                  // where the pointer is, within the maximum length
    engine::Vector3 end;                  // end of the new edge
    bool isAtStart = true;                // the pointer hasn't left the start, so nothing is built
    const char* failureReason = nullptr;  // text key of the reason why nothing can be built

    bool isSnapped = false;                     // the end snaps to the traced arc or to an edge near the aim
    engine::Ref<BridgeJoint> joint;             // existing joint at the end; if null, a new one is created
    engine::Ref<BridgeEdge> replaced;           // existing edge that gets deleted for the new one
    bool existsAlready = false;                 // an equal edge exists, so none is built
    engine::Ref<BridgeEdge> splitEdge;          // existing edge that the new joint splits in two
    engine::Ref<BridgeEdge> unaffordableSplit;  // would be split if one more piece of its material were left
    // Joint under the pointer that is out of reach, unless an automatic edge leads on to it.
    engine::Ref<BridgeJoint> jointOutOfReach;

    // Automatic edges will connect the new joint with those in `triangulateJoints`. With those in
    // `blockedTriangulateJoints` they would, if something didn't prevent it: `triangulateFailureReason` is
    // the text key of the first reason.
    std::vector<engine::Ref<BridgeJoint>> triangulateJoints, blockedTriangulateJoints;
    const char* triangulateFailureReason = nullptr;

    bool BuildsEdge() const { return !isAtStart && !failureReason; }
    // How many pieces of a material a release uses up.
    int CountPieces(BridgeMaterialType counted) const;
    // Whether a release selects the joint at the end, so that the player can draw on from there.
    bool SelectsEnd() const { return BuildsEdge() || existsAlready; }
};

// Plans an edge from the selected joint to the pointer, or to the joint under it. With `isIdle`, a release
// builds nothing, wherever the pointer is.
PlacementPlan PlanPlacement(bool isIdle);
