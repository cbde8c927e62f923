#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class BridgeEdge;
class Piston;
namespace engine {
class MeshRenderer;
}

// The sleeve of a hydraulic edge, from which the rod (the edge's own mesh) slides out.
class BridgeHydraulicEdgeVisualization : public engine::Component {
    FIELDS(BridgeHydraulicEdgeVisualization)

    engine::Ref<engine::SceneObject> basePart;
    float basePartLength = 0.0f;  // metres
    bool isReversed = false;      // the sleeve sits at the B end
    std::vector<engine::Ref<engine::MeshRenderer>> m_MeshRenderers;
    engine::Ref<const Piston> m_Piston;  // cached by Init

    void Created() override;
    void Init(BridgeEdge& edge);
    void UpdateTransform_Manual(BridgeEdge& edge);
    void SetColor(engine::Color color);
    void SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized);
};
