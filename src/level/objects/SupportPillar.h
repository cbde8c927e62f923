#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// A solid column for a bridge to rest on. No road may lead through it.
class SupportPillar : public SolidObject {
    FIELDS(SupportPillar)
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;

    void Started() override;
    void Destroyed() override;

    void UpdateOutline();
};
