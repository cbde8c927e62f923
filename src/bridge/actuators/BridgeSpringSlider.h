#pragma once

#include "bridge/actuators/EdgeSlider.h"

class BridgeSpring;

// The handle on a spring edge that sets its free length.
class BridgeSpringSlider : public EdgeSlider {
    FIELDS(BridgeSpringSlider)

    engine::Ref<BridgeSpring> m_BridgeSpring;

    void UpdatePosition() override;
    void UpdateRotation() override;
};
