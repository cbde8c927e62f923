/*
 * Builds a bridge from the lists in a scene file, puts it into the simulation, and updates its
 * looks after each frame's simulation.
 */
#include "dev/SampleBridge.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"

FIELDS_OF(SampleBridge, m_Anchors, m_Joints, m_Edges)

void SampleBridge::Created() {
    if (!BridgeMaterials::m_RoadMaterial) BridgeMaterials::Init();
    // A global flag, which Destroyed clears again.
    Bridge::m_Simulating = true;
    std::vector<BridgeJoint*> joints;
    // Anchors must come first, because edges refer to positions in this combined list. With 2
    // anchors, index 2 is the first entry of m_Joints.
    for (engine::Vector2 position : m_Anchors) joints.push_back(BridgeJoints::CreateAnchor(position, ""));
    for (engine::Vector2 position : m_Joints) joints.push_back(BridgeJoints::CreateJoint(position, ""));
    for (BridgeJoint* joint : joints) {
        joint->m_FX->SetActive(false);
        joint->m_Cap->SetActive(true);
        joint->RefreshCap();
    }
    const auto isJoint = [&joints](int index) {
        return index >= 0 && index < static_cast<int>(joints.size());
    };
    for (const auto& [material, edges] : m_Edges) {
        for (const std::vector<int>& ends : edges) {
            // A malformed edge is logged and skipped, and the rest of the bridge is still built.
            if (ends.size() == 2 && isJoint(ends[0]) && isJoint(ends[1]))
                BridgeEdges::CreateEdge(joints[ends[0]], joints[ends[1]], material, "", nullptr);
            else
                engine::LogError("An edge of the sample bridge has no two joints");
        }
    }
    BridgeJoints::AddToSimulation();
    BridgeEdges::AddToSimulation();
}

void SampleBridge::LateUpdate() {
    // Joints come first, so that the edges' transforms can follow their new positions.
    BridgeJoints::ApplySimulationResults();
    BridgeEdges::UpdateTransforms();
    BridgeEdges::SetStressColor();
}

void SampleBridge::Destroyed() {
    Bridge::m_Simulating = false;
}
