#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// A boulder. No joint may stand in it.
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
