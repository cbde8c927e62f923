#pragma once

#include <vector>

#include "engine/scene/Ref.h"

class BridgeEdge;
namespace engine {
class MeshRenderer;
class SceneObject;
}  // namespace engine
namespace KeloPhysics {
class Rope;
}

// One visible piece of a rope.
struct BridgeLink {
    engine::Ref<engine::SceneObject> m_Link;  // the mesh is 1 m long in x and centred
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;

    BridgeLink(const engine::SceneObject& prefab, engine::SceneObject& parent);
    void SetStressColor(float stressNormalized);
    void Destroy();
};

// Draws one simulated rope as a chain of links, each between two neighbouring nodes of the rope.
class BridgeRope {
  public:
    engine::StrongRef<KeloPhysics::Rope> m_PhysicsRope;
    engine::Ref<BridgeEdge> m_ParentEdge;
    engine::Ref<engine::SceneObject> m_LinkPrefab;
    std::vector<BridgeLink> m_Links;
    engine::Ref<engine::SceneObject> m_LinkContainer;
    size_t m_MaxLinks;  // if the rope has more nodes, links skip some
    bool m_isEnabled = true;

    BridgeRope(KeloPhysics::Rope& rope, BridgeEdge* edge, engine::SceneObject* linkPrefab);
    void UpdateLinks();
    void UpdateManual();
    void SetStressColor(float stressNormalized);
    void Destroy();
    void ClearLinksAndDisable();
};
