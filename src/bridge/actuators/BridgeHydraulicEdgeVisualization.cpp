#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"

#include <algorithm>

#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/StressColors.h"
#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/scene/TransformExtension.h"
#include "foundation/utils/UtilsNumbers.h"
#include "physics/glue/Edge.h"

FIELDS_OF(BridgeHydraulicEdgeVisualization, basePart, basePartLength, isReversed)

void BridgeHydraulicEdgeVisualization::Created() {
    for (engine::MeshRenderer* renderer : Object().GetAllBelow<engine::MeshRenderer>(engine::InactiveToo))
        m_MeshRenderers.emplace_back(renderer);
}

void BridgeHydraulicEdgeVisualization::Init(BridgeEdge& edge) {
    if (edge.m_PhysicsEdge) {
        // Only debris already has a physics edge here. The piece with the rod has no sleeve.
        if (basePart) basePart->Destroy();
        basePart = nullptr;
        return;
    }
    // Init runs after every change of the bridge, and GetPistonOnEdge searches a list that can hold thousands
    // of pistons.
    if (!m_Piston || m_Piston->m_Edge != &edge) m_Piston = Pistons::GetPistonOnEdge(&edge);
    if (!m_Piston) return;
    // The sleeve covers three quarters of the shortest length that the piston reaches, or leaves 0.1 m free.
    const float change = Utils::ApproximateFloat(m_Piston->GetTargetLengthScale() - 1.0f, 100.0f);
    const float shortest = edge.GetLength() * (1.0f + std::min(change, 0.0f));
    basePartLength = std::max(0.75f * shortest, shortest - 0.1f);
}

void BridgeHydraulicEdgeVisualization::UpdateTransform_Manual(BridgeEdge& edge) {
    if (!edge.m_PhysicsEdge) Init(edge);
    if (!basePart || !basePart->Parent()) return;
    const float parentScale = basePart->Parent()->transform.Scale().x;
    if (parentScale * parentScale <= 1e-12f) return;
    Common::Extension::SetLocalScaleX(basePart->transform, basePartLength / parentScale);
    basePart->transform.SetLocalPosition({isReversed ? 0.5f : -0.5f, 0.0f});
    basePart->transform.SetLocalRotation(engine::Quaternion::AboutZ(isReversed ? 180.0f : 0.0f));
}

void BridgeHydraulicEdgeVisualization::SetColor(engine::Color color) {
    for (const auto& renderer : m_MeshRenderers)
        if (renderer) renderer->OwnMaterial().m_Color = color;
}

void BridgeHydraulicEdgeVisualization::SetStressColorForEdge(const BridgeEdge&, float stressNormalized) {
    for (const auto& renderer : m_MeshRenderers) ShowStress(renderer, stressNormalized);
}
