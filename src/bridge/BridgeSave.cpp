/*
 * Collects the parts of the bridge into one record, and rebuilds them from it in a fixed order.
 * Joints come before the edges that connect them, and edges before the springs and pistons that
 * sit on them. Springs that the record lacks are made last, when the stored ones are already in
 * place.
 */
#include "bridge/BridgeSave.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "level/SandboxSettings.h"
#include "sim/hydraulics/HydraulicsController.h"

BridgeSaveData BridgeSave::Serialize() {
    BridgeSaveData data;
    data.m_BridgeJoints = BridgeJoints::SerializeNoAnchors();
    data.m_BridgeEdges = BridgeEdges::Serialize();
    data.m_BridgeSprings = BridgeSprings::Serialize();
    data.m_Pistons = Pistons::Serialize();
    data.m_HydraulicsController = HydraulicsController::Serialize();
    data.m_Anchors = BridgeJoints::SerializeAnchorsForBridge();
    return data;
}

engine::Bytes BridgeSave::SerializeBinary() {
    return Serialize().SerializeBinary();
}

void BridgeSave::Deserialize(const BridgeSaveData& data) {
    // Anchors belong to the level. The bridge's own are only created when there is no level yet.
    if (BridgeJoints::m_Joints.empty())
        BridgeJoints::Deserialize(data.m_BridgeJoints);
    else
        BridgeJoints::DeserializeSkipAnchors(data.m_BridgeJoints);
    for (const BridgeJointProxy& anchor : data.m_Anchors) {
        // Only the split state is taken from a stored anchor. One that isn't split, or whose guid
        // matches no joint here, is passed over.
        BridgeJoint* joint = anchor.m_IsSplit ? BridgeJoints::FindByGuid(anchor.m_Guid) : nullptr;
        if (!joint) continue;
        joint->Split();
        joint->ResetJointSelectors();
    }
    BridgeEdges::Deserialize(data.m_BridgeEdges);
    BridgeSprings::Deserialize(data.m_BridgeSprings);
    Pistons::Deserialize(data.m_Pistons);
    HydraulicsController::Deserialize(data.m_Version, &data.m_HydraulicsController);
    CreateSpringsForEdges();
}

// The bytes are read into a local record first, so a read that throws ends before Deserialize
// touches the bridge. The setting for three-way joints then follows from the joints that are
// really there, whatever it was before.
void BridgeSave::DeserializeBinary(std::span<const uint8_t> bytes) {
    BridgeSaveData data;
    size_t offset = 0;
    data.DeserializeBinary(bytes, offset);
    Deserialize(data);
    SandboxSettings::m_ThreeWaySplitJointsEnabled = BridgeJoints::GetNumThreeWaySplitJoints() > 0;
}

void BridgeSave::CreateSpringsForEdges() {
    // The check for an existing coil keeps springs that were stored from getting a second one.
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsSpring() && !edge->m_SpringCoilVisualization) edge->CreateSpringVisualization();
}
