/*
 * Hide turns off the renderers of joints, edges and pistons but leaves the objects themselves
 * active. Reveal shows nothing yet: it lists the active edges from left to right and sets the time
 * for the first. UpdateReveal then has to be called again and again, and shows at most one edge
 * per call, with its piston and both joints, until the list is used up.
 */
#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Time.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "foundation/scene/Visibility.h"

// The part of Bridge that hides the whole bridge and lets it appear again edge by edge.

namespace {

float LeftEnd(const BridgeEdge& edge) {
    return std::min(edge.m_JointA->Position().x, edge.m_JointB->Position().x);
}

void SetPistonVisible(const BridgeEdge& edge, bool shown) {
    if (const Piston* piston = edge.IsPiston() ? Pistons::GetPistonOnEdge(&edge) : nullptr)
        Bridge::HideMeshes(piston->Object(), !shown);
}

// A spring gets only its skinned meshes back; the plain ones that Hide turned off stay off. A
// joint shared by several edges appears with the first of them, and showing it again changes
// nothing.
void RevealEdge(const BridgeEdge& edge) {
    if (edge.IsSpring())
        Bridge::HideSkinnedMeshes(edge.Object(), false);
    else
        Bridge::HideMeshes(edge.Object(), false);
    SetPistonVisible(edge, true);
    for (const BridgeJoint* joint : {edge.m_JointA.Get(), edge.m_JointB.Get()}) {
        Bridge::HideMeshes(joint->Object(), false);
        SetVisible(joint->m_FX, true);
    }
}

}  // namespace

void Bridge::Hide() {
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        HideMeshes(joint->Object(), true);
        SetVisible(joint->m_FX, false);
    }
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        HideMeshes(edge->Object(), true);
        SetPistonVisible(*edge, false);
        if (edge->IsSpring()) HideSkinnedMeshes(edge->Object(), true);
    }
}

void Bridge::Reveal(float intervalSeconds) {
    constexpr float DelaySeconds = 0.2f;
    m_RevealInterval = intervalSeconds;
    m_NextRevealTime = engine::Time::UnscaledNow() + DelaySeconds;
    m_NextRevealIndex = 0;
    m_RevealEdges.clear();
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) m_RevealEdges.emplace_back(edge);
    // An edge from x = 3 to x = 1 counts as 1 and so comes before one from 2 to 5. Edges with the
    // same left end keep their order in m_Edges.
    std::ranges::stable_sort(m_RevealEdges,
                             [](const auto& a, const auto& b) { return LeftEnd(*a) < LeftEnd(*b); });
}

void Bridge::UpdateReveal() {
    if (m_NextRevealIndex >= m_RevealEdges.size() || engine::Time::UnscaledNow() < m_NextRevealTime) return;
    const BridgeEdge* edge = m_RevealEdges[m_NextRevealIndex++];
    // Counted from now rather than from the planned time, so after a long frame the remaining
    // edges don't rush to catch up.
    m_NextRevealTime = engine::Time::UnscaledNow() + m_RevealInterval;
    // The edge or one of its joints may have gone since Reveal made the list. Its turn then passes
    // without showing anything.
    if (edge && edge->m_JointA && edge->m_JointB) RevealEdge(*edge);
}

void Bridge::HideMeshes(engine::SceneObject& object, bool hide) {
    // Skinned renderers are MeshRenderers too, so the search finds them as well; they are left to
    // HideSkinnedMeshes.
    for (engine::MeshRenderer* renderer : object.GetAllBelow<engine::MeshRenderer>(engine::InactiveToo))
        if (!dynamic_cast<engine::SkinnedMeshRenderer*>(renderer)) renderer->SetEnabled(!hide);
}

void Bridge::HideSkinnedMeshes(engine::SceneObject& object, bool hide) {
    for (engine::SkinnedMeshRenderer* renderer :
         object.GetAllBelow<engine::SkinnedMeshRenderer>(engine::InactiveToo))
        renderer->SetEnabled(!hide);
}
