#include "bridge/edges/BridgeRopes.h"

#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdge.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rope.h"
#include "physics/glue/Edge.h"

void BridgeRopes::Add(KeloPhysics::Rope& rope) {
    rope.visualize = false;
    // A piece that broke off names its edge itself; a whole rope belongs to the edge it hangs on.
    auto* edge = dynamic_cast<BridgeEdge*>(rope.userData.Get());
    if (!edge && rope.edge) edge = dynamic_cast<BridgeEdge*>(rope.edge->userData.Get());
    if (!edge || !edge->m_Material) return;
    engine::SceneObject* link = BridgeMaterials::GetLinkPrefabFromMaterial(edge->m_Material->m_MaterialType);
    m_BridgeRopes.push_back(std::make_unique<BridgeRope>(rope, edge, link));
}

void BridgeRopes::Remove(const KeloPhysics::Rope& rope) {
    BridgeRope* found = FindBridgeRopeWithPhysicsRope(rope);
    if (!found) return;
    found->Destroy();
    std::erase_if(m_BridgeRopes, [&](const auto& bridgeRope) { return bridgeRope.get() == found; });
}

BridgeRope* BridgeRopes::FindBridgeRopeWithPhysicsRope(const KeloPhysics::Rope& rope) {
    for (const auto& bridgeRope : m_BridgeRopes)
        if (bridgeRope->m_PhysicsRope.Get() == &rope) return bridgeRope.get();
    return nullptr;
}

void BridgeRopes::UpdateManual() {
    for (const auto& rope : m_BridgeRopes) rope->UpdateManual();
}

// Ropes are simulated by the world; their links only follow in the frame update.
void BridgeRopes::FixedUpdateManual() {}

void BridgeRopes::DestroyAll() {
    for (const auto& rope : m_BridgeRopes) rope->Destroy();
    m_BridgeRopes.clear();
}

void BridgeRopes::SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized) {
    for (const auto& rope : m_BridgeRopes)
        if (rope->m_ParentEdge.Get() == &edge) rope->SetStressColor(stressNormalized);
}

void BridgeRopes::DisableRopeForEdge(const BridgeEdge& edge) {
    for (const auto& rope : m_BridgeRopes)
        if (rope->m_ParentEdge.Get() == &edge) return rope->ClearLinksAndDisable();
}

engine::SceneObject& BridgeRopes::GetRopesContainerTransform() {
    if (!m_RopesContainer) m_RopesContainer = &engine::SceneObject::Make("CreatedRopes");
    return *m_RopesContainer;
}
