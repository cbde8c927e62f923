#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"

namespace engine {
class BoxCollider;
class MeshRenderer;
}  // namespace engine

// A pillar that is only scenery, without collisions. Its shaft stretches between two caps.
class Pillar : public LevelObject {
    FIELDS(Pillar)
    static constexpr float DEFAULT_HEIGHT = 4.0f;  // the height of the model

    engine::Ref<engine::SceneObject> m_AllMeshes;
    engine::Ref<engine::MeshRenderer> m_MeshRendererTop, m_MeshRendererMiddle, m_MeshRendererBottom;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    float m_Height = DEFAULT_HEIGHT;

    void Created() override;
    void Started() override;
    void Destroyed() override;

    void SetHeight(float height);
    void RefreshMeshes();  // call RefreshMeshes and RefreshCollider after a change of the height
    void RefreshCollider();
    void OverrideColor(engine::Color topColor, engine::Color middleColor);  // topColor is for both caps
    void RemoveOverrideColor();
    Pillar* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void UpdateOutline();
    void DisableOutline();

  private:
    engine::Color m_TopOriginalColor, m_MiddleOriginalColor, m_BottomOriginalColor;
    float m_DefaultMiddleHeight = 0.0f;
    float m_CapHeight = 0.0f;
};
