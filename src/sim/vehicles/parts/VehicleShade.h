#pragma once

#include "engine/scene/Component.h"

// The painted shade on the ground between two wheels. It fades while their springs carry no weight, so that
// it does not fly along in a jump.
class VehicleShade : public engine::Component {
    FIELDS(VehicleShade)

    engine::Ref<engine::SceneObject> m_Front, m_Back;  // as high as their radius when nothing rests on them
    float m_Width = 2.2f;

    void Created() override;
    void LateUpdate() override;

  private:
    float m_FullAlpha = 1.0f;
    float m_Strength = 0.0f;
};
