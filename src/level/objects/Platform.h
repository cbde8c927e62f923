#pragma once

#include "level/objects/StiltedObject.h"

namespace engine {
class Collider;
}

// A level deck of planks on stilts. Who changes one of its fields calls RefreshMesh.
class Platform : public StiltedObject {
    FIELDS(Platform)
    static constexpr float PLANK_WIDTH = 0.5f;  // as it is modelled

    engine::Ref<engine::Collider> m_Collider;  // a unit box
    engine::Ref<engine::SceneObject> m_PlankPrefab, m_PlanksParent;
    float m_Width = 0.0f;
    float m_Height = 0.0f;   // of the stilts
    bool m_Flipped = false;  // they point up
    bool m_Solid = false;    // nothing passes between them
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
