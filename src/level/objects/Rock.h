#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// A rock on the ground. No joint may be built inside it.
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
