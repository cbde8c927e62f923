#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"

namespace engine {
class BoxCollider;
class MeshRenderer;
}  // namespace engine

// A column that is only scenery: vehicles and bridges pass through it. Its middle part is stretched between
// two caps to get the chosen height.
class Pillar : public LevelObject {
    FIELDS(Pillar)
    static constexpr float DEFAULT_HEIGHT = 4.0f;  // the height of the meshes before stretching

    engine::Ref<engine::SceneObject> m_AllMeshes;
    engine::Ref<engine::MeshRenderer> m_MeshRendererTop, m_MeshRendererMiddle, m_MeshRendererBottom;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    float m_Height = DEFAULT_HEIGHT;

    void Created() override;
    void Started() override;
    void Destroyed() override;

    void SetHeight(float height);
    void RefreshMeshes();  // has to be called after m_Height has changed, as has RefreshCollider
    void RefreshCollider();
    void OverrideColor(engine::Color topColor, engine::Color middleColor);  // `topColor` is for both caps
    void RemoveOverrideColor();
    Pillar* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void UpdateOutline();
    void DisableOutline();

  private:
    engine::Color m_TopOriginalColor, m_MiddleOriginalColor, m_BottomOriginalColor;
    float m_DefaultMiddleHeight = 0.0f;
    float m_CapHeight = 0.0f;
};
