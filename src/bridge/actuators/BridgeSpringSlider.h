#pragma once

#include "bridge/actuators/EdgeSlider.h"

class BridgeSpring;

// The handle on a spring edge that sets its free length: 0 is twice the edge's length, 0.5 the edge's length,
// 1 half of it.
class BridgeSpringSlider : public EdgeSlider {
    FIELDS(BridgeSpringSlider)

    engine::Ref<BridgeSpring> m_BridgeSpring;

    void UpdatePosition() override;
    void UpdateRotation() override;
    void Drag(float from, engine::Vector3 movement) override;
    void RecordChange(float from) override;
};
