#pragma once

#include "bridge/actuators/EdgeSlider.h"

class Piston;

// The handle on a hydraulic edge that sets the length to which its piston moves: 0 is half the edge's length,
// 0.5 the whole length, 1 one and a half.
class PistonSlider : public EdgeSlider {
    FIELDS(PistonSlider)

    engine::Ref<Piston> m_Piston;

    void Created() override;
    void UpdatePosition() override;
    void UpdateRotation() override;
    void SetNormalizedValue(float value) override;
    void Drag(float from, engine::Vector3 movement) override;
    void RecordChange(float from) override;
};
