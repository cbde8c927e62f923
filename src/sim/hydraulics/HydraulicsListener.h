#pragma once

#include <string>
#include <vector>

#include "foundation/Lives.h"
#include "physics/joints/HydraulicListener.h"

// Keeps the bridge's joints, edges and pistons in step with what hydraulics do to the simulated nodes.
class HydraulicsListener : public Kelo::Physics::HydraulicListener {
    FIELDS(HydraulicsListener)

    std::vector<engine::Keep<KeloPhysics::Node>> nodesMergedEarly;  // in the present phase

    // The joint whose parts came back and didn't meet. It stays once something has gone wrong.
    static inline OfRun<std::string> m_UnclosedJointGuid{};
    static inline OfRun<float> m_UnclosedJointGap{0.0f};

    void OnNodeSplit(KeloPhysics::Node& source, KeloPhysics::Node& added) override;
    // Nobody tells it that a node gave way to another one; whoever does may.
    void OnNodeJointNeverTriggered(KeloPhysics::Node& removed, KeloPhysics::Node& existing);
    void OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldNode,
                          KeloPhysics::Node& newNode) override;
    void OnPhaseStart() override;
    void OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) override;
    void OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) override;
    void ClearAndReset() override;

  private:
    static void FindUnclosedJoint();
};
