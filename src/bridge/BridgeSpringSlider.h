/*
 * Stores where the slider sits on its spring edge, as a fraction of the way between the joints.
 */
#pragma once

#include "engine/Component.h"

class BridgeSpring;
namespace engine {
class SpriteRenderer;
}

// The handle on a spring edge that sets its free length.
class BridgeSpringSlider : public engine::Component {
    FIELDS(BridgeSpringSlider)

    engine::Ref<BridgeSpring> m_BridgeSpring;
    engine::Ref<engine::SpriteRenderer> m_Handle;
    // Starts in the middle of the edge. SetNormalizedValue doesn't clamp, so callers have to keep
    // to 0 to 1.
    float m_NormalizedValue = 0.5f;
    float SLIDER_VISIBLE_LINGER_SECONDS = 1.0f;
    float m_VisibilityExpiresTime = 0.0f;

    void UpdateManual();
    void UpdateVisibility();
    void UpdatePosition();
    void UpdateRotation();
    void SetNormalizedValue(float value);
    float GetNormalizedValue() const { return m_NormalizedValue; }
    void MakeVisible();
};
