#pragma once

#include <map>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"
#include "records/bridge/BridgeMaterialType.h"

// A bridge that is written into its scene, built as a player builds it and put under load at once.
class SampleBridge : public engine::Component {
  public:
    FIELDS(SampleBridge)
    std::vector<engine::Vector2> m_Anchors;  // numbered first
    std::vector<engine::Vector2> m_Joints;
    std::map<BridgeMaterialType, std::vector<std::vector<int>>> m_Edges;  // pairs of numbers

    void Created() override;
    void LateUpdate() override;
    void Destroyed() override;
};
