/*
 * Turns the node positions of a simulated rope into a row of stretched and rotated link objects.
 * The constructor fixes the rope's maximum number of links and places them once; after that,
 * UpdateManual moves them through UpdateLinks until the rope is torn or disabled. The links live
 * under one container object, so Destroy can remove them together.
 */
#include "bridge/edges/BridgeRope.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/edges/StressColors.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rope.h"
#include "physics/glue/Edge.h"

using Kelo::Math::Vec2;

namespace {

// Links are scene objects, which cost time. Once there are 20,000 (5 km of rope), each further rope is drawn
// with only a few long ones.
size_t MaxLinksOfNewRope() {
    // A rope gets its limit once, when it is made. With 19,999 links in use, a new rope may still
    // have up to 20,000; with 20,000 in use, it gets 8.
    constexpr size_t MaxLinks = 20000, MinForOneRope = 8;
    size_t used = 0;
    for (const auto& rope : BridgeRopes::m_BridgeRopes) used += rope->m_Links.size();
    return used < MaxLinks ? MaxLinks : MinForOneRope;
}

}  // namespace

BridgeLink::BridgeLink(const engine::SceneObject& prefab, engine::SceneObject& parent)
    : m_Link(&engine::SceneObject::Copy(prefab, &parent)),
      m_MeshRenderer(m_Link->GetBelow<engine::MeshRenderer>(engine::InactiveToo)) {}

void BridgeLink::SetStressColor(float stressNormalized) {
    ShowStress(m_MeshRenderer, stressNormalized);
}

void BridgeLink::Destroy() {
    if (m_Link) m_Link->Destroy();
}

BridgeRope::BridgeRope(KeloPhysics::Rope& rope, BridgeEdge* edge, engine::SceneObject* linkPrefab)
    : m_PhysicsRope(&rope),
      m_ParentEdge(edge),
      m_LinkPrefab(linkPrefab),
      m_LinkContainer(&engine::SceneObject::Make("RopeLinks", &BridgeRopes::GetRopesContainerTransform())),
      m_MaxLinks(MaxLinksOfNewRope()) {
    // Must come last, as it needs the prefab, the container and the limit.
    UpdateLinks();
}

void BridgeRope::UpdateLinks() {
    const std::vector<Vec2>& positions = m_PhysicsRope->ComputeNodePositions();
    if (positions.size() < 2 || !m_LinkPrefab) return;
    const size_t segments = positions.size() - 1;
    const size_t count = std::min(segments, m_MaxLinks);
    while (m_Links.size() < count) m_Links.emplace_back(*m_LinkPrefab, *m_LinkContainer);
    // Spreads the links evenly over the segments. With 100 segments and 8 links, link 0 runs from
    // node 0 to 12, link 1 from 12 to 25 and link 7 from 87 to 100, so neighbours share a node and
    // the last link reaches the rope's end.
    for (size_t i = 0; i < count; i++) {
        engine::SceneObject* link = m_Links[i].m_Link;
        if (!link) continue;
        const Vec2 from = positions[i * segments / count], to = positions[(i + 1) * segments / count];
        const Vec2 offset = to - from;
        const Vec2 middle = (from + to) * 0.5f;
        link->SetActive(true);
        link->transform.SetPositionAndRotation(
            {middle.x, middle.y},
            engine::Quaternion::AboutZ(engine::Atan2(offset.y, offset.x) * engine::RadiansToDegrees));
        // The mesh is 1 m long, so the scale in x is the length itself: an offset of (3, 4) gives
        // 5.
        link->transform.SetLocalScale({offset.magnitude(), 1.0f, 1.0f});
    }
    // Surplus links are hidden and not destroyed, so they can be used again if the rope has more
    // segments later.
    for (size_t i = count; i < m_Links.size(); i++)
        if (m_Links[i].m_Link) m_Links[i].m_Link->SetActive(false);
}

void BridgeRope::UpdateManual() {
    const KeloPhysics::Edge* edge = m_PhysicsRope->edge;
    const bool isTorn = !m_PhysicsRope.IsAlive() || !edge || !edge->handle;
    // A torn rope's links stay where they were last drawn until they are removed.
    if (m_isEnabled && !isTorn) UpdateLinks();
}

void BridgeRope::SetStressColor(float stressNormalized) {
    for (BridgeLink& link : m_Links) link.SetStressColor(stressNormalized);
}

// The container is gone afterwards, so UpdateLinks must not run again; BridgeRopes drops the
// object right after this call.
void BridgeRope::Destroy() {
    if (m_LinkContainer) m_LinkContainer->Destroy();  // with all links, which are its children
    m_Links.clear();
}

void BridgeRope::ClearLinksAndDisable() {
    for (BridgeLink& link : m_Links) link.Destroy();
    m_Links.clear();
    // Without this, the next UpdateManual would create the links again.
    m_isEnabled = false;
}
