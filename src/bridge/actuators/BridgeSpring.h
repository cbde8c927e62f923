#pragma once

#include <memory>
#include <string>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

class BridgeEdge;
class BridgeSpringSlider;
class SpringCoilMeshGenerator;
class ToolTip;
namespace engine {
class Mesh;
class SkinnedMeshRenderer;
}  // namespace engine

// One of the two coils that show a spring, one in front of the edge and one behind it.
class BridgeSpringLink {
  public:
    engine::Ref<engine::SceneObject> m_Link;
    engine::Ref<SpringCoilMeshGenerator> m_meshGenerator;
    engine::Ref<engine::SkinnedMeshRenderer> m_MeshRenderer;

    BridgeSpringLink(const engine::SceneObject& prefab, engine::SceneObject& parent);
    void SetStressColor(float stressNormalized);
    void Destroy();
    void DestroyImmediate();
};

// The free length of a spring edge, which the player sets with a slider, and the coils that show the spring.
class BridgeSpring : public engine::Component {
    FIELDS(BridgeSpring)

    engine::Ref<BridgeSpringSlider> m_Slider;
    std::string m_Guid;
    engine::Ref<BridgeEdge> m_ParentEdge;
    float m_FreeLengthOverrideMultiplier = 1.0f;  // free length divided by the edge's length
    engine::Ref<engine::SceneObject> m_LinkPrefab;
    std::unique_ptr<BridgeSpringLink> m_FrontLink;
    std::unique_ptr<BridgeSpringLink> m_BackLink;
    std::shared_ptr<engine::Mesh> m_sharedLinkMesh;
    engine::Ref<ToolTip> m_ToolTip;
    bool isDebris = false;

    ~BridgeSpring() override;

    void Init(BridgeEdge& edge, engine::SceneObject* linkPrefab, float normalizedValue, std::string guid);
    int GetTargetFreeLengthPercent() const;  // of the edge's length, 50 to 200
    void UpdateFreeLengthFromSliderPos();
    int GetDisplayPercent() const;  // how far the spring is stretched when built; -100 (compressed) to 100
    float GetSpringFreeLength() const;
    float CalcNumLoops() const;

    void UpdateLinks();         // lets the coils follow the edge
    void MaybeRecreateLinks();  // new coils, if the free length asks for another number of loops
    // Returns the mesh of the coil, which is a new one unless `sharedMesh` is set. Both coils share it.
    std::shared_ptr<engine::Mesh> CreateLink(std::unique_ptr<BridgeSpringLink>& link,
                                             std::shared_ptr<engine::Mesh> sharedMesh,
                                             engine::SceneObject& parent);
    void SetPositionsOfLinks(BridgeSpringLink& link, engine::Vector3 offset);
    void DestroyLinks();

    void UpdateManual();
    void CreateToolTip();
    void UpdateToolTip();
    bool ShouldShowToolTip() const;
    void SetStressColor(float stressNormalized);
    void DestroyManual();
};
