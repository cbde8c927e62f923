/*
 * Carries stress from the physics to the materials of all kinds of edges. The static methods of
 * BridgeEdges choose a value for each edge, and ColorAllEdges passes it to
 * BridgeEdge::SetStressColor, which hands it on to the rope links, mesh, spring or hydraulic
 * parts. UpdateShownStress keeps its memory in the edge itself, as the value last shown and its
 * time. The setters at the end change the plain material colors of hydraulics and springs and have
 * nothing to do with stress.
 */
#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/edges/BeamBatch.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/edges/StressColors.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "foundation/GameStateManager.h"
#include "physics/glue/Edge.h"
#include "progress/Profile.h"

// How the bridge shows its stress, and the parts of BridgeEdge and BridgeEdges for it. Each piece gets one
// number, which its material turns into a color: 0 shows the normal material, 0.01 (no load) to 1 (about to
// break) the colors of the stress view.

namespace {

constexpr float Unloaded = 0.01f;

// Colors all edges by their stress, or like their materials. BeamBatch needs only the flag for its edges.
template <class Stress>
void ColorAllEdges(bool showsStress, Stress stressOf) {
    BeamBatch::m_ShowsStress = showsStress;
    // For batched edges stressOf is not called, so their shown stress does not advance here.
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (!edge->m_IsBatched) edge->SetStressColor(stressOf(*edge));
}

void SetMaterialColor(engine::MeshRenderer* renderer, engine::Color color) {
    if (renderer) renderer->OwnMaterial().m_Color = color;
}

}  // namespace

// What is shown rises at once and sinks slowly, because a bridge that swings would blink otherwise.
float UpdateShownStress(BridgeEdge& edge) {
    const KeloPhysics::Edge* physicsEdge = edge.m_PhysicsEdge;
    // The held value stays untouched in this case.
    if (!physicsEdge || edge.m_IsBroken || edge.m_IsDebris) return 0.0f;
    const float stress = physicsEdge->smoothedStressNormalized(), now = engine::Time::Now();
    // The time since the last call is the share of the way down to the real stress. With 0.8
    // shown, a stress of 0.2 and 0.1 elapsed, this gives 0.74. A second call at the same time
    // lowers nothing, since the share is then 0.
    const float decayed = engine::Lerp(edge.m_ShownStress, stress, now - edge.m_ShownStressTime);
    // A rising stress wins at once: at 0.9 instead of 0.2, the line above gives 0.81 and this one
    // 0.9.
    edge.m_ShownStress = std::max(stress, decayed);
    edge.m_ShownStressTime = now;
    // An intact edge must not return 0, which would show its normal material in the middle of the
    // stress view.
    return std::max(Unloaded, edge.m_ShownStress);
}

void ShowStress(engine::MaterialValues& values, float stressNormalized) {
    static const int stressId = engine::MaterialValues::IdOf("_Stress");
    static const int colorBlindId = engine::MaterialValues::IdOf("_ColorBlind");
    values.Set(stressId, stressNormalized);
    // Read anew on each call, so a changed setting shows as soon as the pieces are colored again.
    values.Set(colorBlindId, Profile::m_ColorBlindModeOn ? 1.0f : 0.0f);
}

void ShowStress(engine::MeshRenderer* renderer, float stressNormalized) {
    if (renderer) ShowStress(renderer->values, stressNormalized);
}

void BridgeEdge::SetStressColor(float stressNormalized) {
    const BridgeMaterialType type = GetMaterialType();
    const bool isDrawnAsLinks = type == BridgeMaterialType::ROPE || type == BridgeMaterialType::CABLE ||
                                type == BridgeMaterialType::BUNGINE_ROPE;
    // Ropes are colored through their links. While there are none, the edge's own mesh takes the
    // value below.
    if (isDrawnAsLinks && !BridgeRopes::m_BridgeRopes.empty())
        return BridgeRopes::SetStressColorForEdge(*this, stressNormalized);
    ShowStress(m_MeshRenderer, stressNormalized);
    // A spring or hydraulic edge has further parts besides its mesh, and they need the same value
    // to match it.
    if (type == BridgeMaterialType::SPRING) BridgeSprings::SetStressColorForEdge(*this, stressNormalized);
    if (m_HydraulicEdgeVisualization)
        m_HydraulicEdgeVisualization->SetStressColorForEdge(*this, stressNormalized);
}

void BridgeEdges::SetStressColor() {
    // Outside a simulation there is no load to show, so all these edges get the color of an
    // unloaded one.
    ColorAllEdges(
        true, [](BridgeEdge& edge) { return Bridge::IsSimulating() ? UpdateShownStress(edge) : Unloaded; });
}

void BridgeEdges::SetDefaultColors() {
    // Both conditions are needed: with the stress view enabled but in another state than SIM, the
    // edges look like their materials.
    const bool showsStress = Profile::m_StressViewEnabled && GameStateManager::GetState() == GameState::SIM;
    ColorAllEdges(showsStress, [showsStress](const BridgeEdge&) { return showsStress ? Unloaded : 0.0f; });
}

void BridgeEdges::SetOriginalColor() {
    ColorAllEdges(false, [](const BridgeEdge&) { return 0.0f; });
}

void BridgeEdges::SetHydraulicsSleeveColor(engine::Color color) {
    for (BridgeEdge* edge : m_Edges)
        if (edge->m_HydraulicEdgeVisualization) edge->m_HydraulicEdgeVisualization->SetColor(color);
}

void BridgeEdges::SetHydraulicsPistonColor(engine::Color color) {
    // The piston is the edge's own mesh. The visualization only tells that the edge is hydraulic,
    // and holds the sleeve.
    for (BridgeEdge* edge : m_Edges)
        if (edge->m_HydraulicEdgeVisualization) SetMaterialColor(edge->m_MeshRenderer, color);
}

void BridgeEdges::SetSpringColorCoil(engine::Color color) {
    for (BridgeEdge* edge : m_Edges) {
        // Even a spring may have no coil at the moment, and either of its links may be missing.
        const BridgeSpring* spring = edge->IsSpring() ? edge->m_SpringCoilVisualization.Get() : nullptr;
        if (!spring) continue;
        if (spring->m_FrontLink) SetMaterialColor(spring->m_FrontLink->m_MeshRenderer, color);
        if (spring->m_BackLink) SetMaterialColor(spring->m_BackLink->m_MeshRenderer, color);
    }
}

void BridgeEdges::SetSpringColorInterior(engine::Color color) {
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsSpring()) SetMaterialColor(edge->m_MeshRenderer, color);
}
