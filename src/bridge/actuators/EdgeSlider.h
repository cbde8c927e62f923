#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class SpriteRenderer;
}

// A handle on an edge that the player drags to set a value from 0 to 1. What the value means, and where on
// the edge the handle stands, is up to the derived class.
class EdgeSlider : public engine::Component {
    FIELDS(EdgeSlider)

    engine::Ref<engine::SpriteRenderer> m_Handle;
    float m_NormalizedValue = 0.5f;
    float SLIDER_VISIBLE_LINGER_SECONDS = 1.0f;
    float m_VisibilityExpiresTime = 0.0f;

    void UpdateManual();
    void UpdateVisibility();
    virtual void UpdatePosition() = 0;
    virtual void UpdateRotation() = 0;
    virtual void SetNormalizedValue(float value);
    // Moves the handle along its edge as the pointer has moved since the value was `from`.
    virtual void Drag(float from, engine::Vector3 movement) = 0;
    virtual void RecordChange(float from) = 0;  // adds a finished drag to the open undo step
    float GetNormalizedValue() const { return m_NormalizedValue; }
    void MakeVisible();  // has no visible effect at present, as the handle is always shown

  protected:
    // The value after a movement along an edge, whose length is the whole range. It is exact at both ends,
    // and exactly `from` without a movement.
    static float ValueAfter(float from, engine::Vector3 movement, engine::Vector3 edge);
};
