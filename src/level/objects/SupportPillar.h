#pragma once

#include "level/objects/SolidObject.h"

namespace engine {
class SplineCurve;
}

// A solid column that supports the bridge. No road may be built through it.
class SupportPillar : public SolidObject {
    FIELDS(SupportPillar)
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;

    void Started() override;
    void Destroyed() override;

    void UpdateOutline();
};
