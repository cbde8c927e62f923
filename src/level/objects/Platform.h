#pragma once

#include "level/objects/StiltedObject.h"

namespace engine {
class Collider;
}

// A horizontal deck of planks on poles, which vehicles drive on. Call RefreshMesh after changing a field.
class Platform : public StiltedObject {
    FIELDS(Platform)
    static constexpr float PLANK_WIDTH = 0.5f;  // width of the plank's mesh

    engine::Ref<engine::Collider> m_Collider;  // a box of size 1, scaled to fit the platform
    engine::Ref<engine::SceneObject> m_PlankPrefab, m_PlanksParent;
    float m_Width = 0.0f;
    float m_Height = 0.0f;   // length of the poles
    bool m_Flipped = false;  // the poles point up
    bool m_Solid = false;    // nothing can pass between the poles
    std::vector<engine::Ref<engine::SceneObject>> m_Planks;

    void Created() override;
    void Started() override;
    void Update() override;
    void Destroyed() override;

    void SetWidth(float width);
    void SetHeight(float height);
    void RefreshMesh();
    void PositionPlanks();
    void PositionPoles();
    void RefreshCollider();
    Platform* Duplicate(engine::Vector3 offset) const;
    void UpdateOutline();
    void DisableOutline();
    void AddToSimulation() const;

  private:
    void UpdateStiltsOutline();
};
