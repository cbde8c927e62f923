#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// A solid rock. Joints can't be placed inside it.
class Rock : public SolidObject {
    FIELDS(Rock)
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;

    void Started() override;
    void Destroyed() override;

    void Flip(bool flipped);
    bool IsFlipped() const;
    Rock* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void UpdateOutline();
};
