/*
 * Keeps one BridgeRope for each physics rope that could be traced to a BridgeEdge with a material.
 * Add and Remove follow the physics ropes, UpdateManual passes each frame on to the list, and the
 * calls for an edge find their ropes by comparing the parent edge.
 */
#include "bridge/edges/BridgeRopes.h"

#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdge.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rope.h"
#include "physics/glue/Edge.h"

void BridgeRopes::Add(KeloPhysics::Rope& rope) {
    rope.visualize = false;
    // Half of a torn rope stores its BridgeEdge as its own user data; for a whole rope, the physics edge
    // does.
    auto* edge = dynamic_cast<BridgeEdge*>(rope.userData.Get());
    if (!edge && rope.edge) edge = dynamic_cast<BridgeEdge*>(rope.edge->userData.Get());
    if (!edge || !edge->m_Material) return;
    // The material decides how the links look. Without a prefab, the rope is still listed but
    // UpdateLinks draws nothing.
    engine::SceneObject* link = BridgeMaterials::GetLinkPrefabFromMaterial(edge->m_Material->m_MaterialType);
    m_BridgeRopes.push_back(std::make_unique<BridgeRope>(rope, edge, link));
}

void BridgeRopes::Remove(const KeloPhysics::Rope& rope) {
    BridgeRope* found = FindBridgeRopeWithPhysicsRope(rope);
    if (!found) return;
    // Destroy has to come before the erasing, because BridgeRope has no destructor of its own that
    // would remove its scene objects.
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

// Nothing to do: the physics world simulates ropes, and UpdateManual moves their links in each frame.
void BridgeRopes::FixedUpdateManual() {}

// The shared container stays and is used again by the next ropes.
void BridgeRopes::DestroyAll() {
    for (const auto& rope : m_BridgeRopes) rope->Destroy();
    m_BridgeRopes.clear();
}

// Does not stop at the first match, so several ropes with the same parent edge all get the color.
void BridgeRopes::SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized) {
    for (const auto& rope : m_BridgeRopes)
        if (rope->m_ParentEdge.Get() == &edge) rope->SetStressColor(stressNormalized);
}

void BridgeRopes::DisableRopeForEdge(const BridgeEdge& edge) {
    // The rope stays in the list, without links and no longer updated, until Remove or DestroyAll.
    for (const auto& rope : m_BridgeRopes)
        if (rope->m_ParentEdge.Get() == &edge) return rope->ClearLinksAndDisable();
}

// Made at first use, and made again if the reference no longer holds an object.
engine::SceneObject& BridgeRopes::GetRopesContainerTransform() {
    if (!m_RopesContainer) m_RopesContainer = &engine::SceneObject::Make("CreatedRopes");
    return *m_RopesContainer;
}
