#pragma once

#include <map>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"
#include "records/bridge/BridgeMaterialType.h"

// A bridge that is part of a developer's scene. The scene's file lists its joints and edges. It is built like
// a player's bridge, and simulated from the start.
class SampleBridge : public engine::Component {
  public:
    FIELDS(SampleBridge)
    std::vector<engine::Vector2> m_Anchors;  // the first indices in m_Edges; joints follow
    std::vector<engine::Vector2> m_Joints;
    // Pairs of indices of anchors and joints.
    std::map<BridgeMaterialType, std::vector<std::vector<int>>> m_Edges;

    void Created() override;
    void LateUpdate() override;
    void Destroyed() override;
};
