#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class BridgeEdge;
class Piston;
namespace engine {
class MeshRenderer;
}

// The sleeve that a hydraulic edge slides out of.
class BridgeHydraulicEdgeVisualization : public engine::Component {
    FIELDS(BridgeHydraulicEdgeVisualization)

    engine::Ref<engine::SceneObject> basePart;
    float basePartLength = 0.0f;
    bool isReversed = false;  // the sleeve sits at the B end
    std::vector<engine::Ref<engine::MeshRenderer>> m_MeshRenderers;
    engine::Ref<const Piston> m_Piston;  // once it was looked up

    void Created() override;
    void Init(BridgeEdge& edge);
    void UpdateTransform_Manual(BridgeEdge& edge);
    void SetColor(engine::Color color);
    void SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized);
};
