#pragma once

#include "engine/scene/Component.h"

// The shadow on the ground between two wheels. It fades while the wheels carry no weight, so that it doesn't
// follow the vehicle into the air.
class VehicleShadow : public engine::Component {
    FIELDS(VehicleShadow)

    // The wheels; without weight on them, they touch y = 0 of the body.
    engine::Ref<engine::SceneObject> m_Front, m_Back;
    float m_Width = 2.2f;  // across the road

    void Created() override;
    void LateUpdate() override;

  private:
    float m_FullAlpha = 1.0f;
    float m_Strength = 0.0f;  // fades to 0 while the vehicle is in the air
};
