#pragma once

#include "bridge/actuators/EdgeSlider.h"

class Piston;

// The handle on a hydraulic edge that sets the length it moves to.
class PistonSlider : public EdgeSlider {
    FIELDS(PistonSlider)

    engine::Ref<Piston> m_Piston;

    void Created() override;
    void UpdatePosition() override;
    void UpdateRotation() override;
};
