#pragma once

#include "engine/Component.h"

class Piston;
namespace engine {
class SpriteRenderer;
}

// The handle on a hydraulic edge that sets the length it moves to.
class PistonSlider : public engine::Component {
    FIELDS(PistonSlider)

    engine::Ref<Piston> m_Piston;
    engine::Ref<engine::SpriteRenderer> m_Handle;
    float m_NormalizedValue = 0.5f;
    float SLIDER_VISIBLE_LINGER_SECONDS = 1.0f;
    float m_VisibilityExpiresTime = 0.0f;

    void Created() override;
    void UpdateManual();
    void UpdateVisibility();
    void UpdatePosition();
    void UpdateRotation();
    void SetNormalizedValue(float value);
    float GetNormalizedValue() const { return m_NormalizedValue; }
    void MakeVisible();
};
