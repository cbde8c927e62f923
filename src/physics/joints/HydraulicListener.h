#pragma once

#include "engine/scene/Component.h"
#include "physics/joints/IHydraulicListener.h"

namespace Kelo::Physics {

// A component that listens to hydraulics while it is enabled. Derived classes override what they want to
// hear; the rest goes into the log.
class HydraulicListener : public engine::Component, public IHydraulicListener {
    FIELDS(HydraulicListener)
    void Enabled() override;
    void Disabled() override;
    void OnNodeSplit(KeloPhysics::Node& originalNode, KeloPhysics::Node& additionalNewNode) override;
    void OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldEndpoint,
                          KeloPhysics::Node& newEndpoint) override;
    void OnPhaseStart() override;
    void OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) override;
    void OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) override;
    void ClearAndReset() override;
};

}  // namespace Kelo::Physics
