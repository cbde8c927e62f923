#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// An obstacle that floats in the air, such as a balloon. No joint may be built inside it.
class FlyingObject : public SolidObject {
    FIELDS(FlyingObject)
    static constexpr float MAX_NORMALIZED_SCALE_FLYING_OBJECT = 1.5f;

    void Created() override;
    void Started() override;
    void Destroyed() override;

    void SetScale(float scale);
    FlyingObject* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void UpdateOutline();

  private:
    std::vector<engine::Ref<engine::SplineCurve>> m_CollisionSplines;
};
