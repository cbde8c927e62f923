#pragma once

#include <string>
#include <vector>

#include "foundation/ScopedState.h"
#include "physics/joints/HydraulicListener.h"

// Called by the physics when hydraulics split or merge nodes. Updates the bridge's joints, edges and pistons
// accordingly.
class HydraulicsListener : public Kelo::Physics::HydraulicListener {
    FIELDS(HydraulicsListener)

    // In the current phase; their joints have already flashed.
    std::vector<engine::StrongRef<KeloPhysics::Node>> nodesMergedEarly;

    // A split joint whose parts didn't meet when all pistons were back. After the first break or the verdict
    // it doesn't change any more. The player sees it after the run.
    struct UnclosedJoint {
        std::string m_Guid;
        float m_Gap = 0.0f;  // between its parts, in metres
    };
    static inline RunScoped<UnclosedJoint> m_UnclosedJoint{};
    // The split joints that were open at the end of a phase, while pistons were away.
    static inline RunScoped<std::vector<std::string>> m_OpenedJoints{};

    void OnNodeSplit(KeloPhysics::Node& source, KeloPhysics::Node& added) override;
    // Hides the joint of a node that was removed in favour of another one. Nothing calls this at present.
    void OnNodeJointNeverTriggered(KeloPhysics::Node& removed, KeloPhysics::Node& existing);
    void OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldNode,
                          KeloPhysics::Node& newNode) override;
    void OnPhaseStart() override;
    void OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) override;
    void OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) override;
    void ClearAndReset() override;
};
