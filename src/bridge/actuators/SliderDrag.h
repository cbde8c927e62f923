#pragma once

#include <cmath>
#include <cstdint>

#include "engine/math/Numbers.h"
#include "engine/math/Vector2.h"
#include "engine/sound/Sound.h"

class EdgeSlider;

// Code shared by BridgeSprings and Pistons for dragging their sliders.

// The looping sound of a dragged slider. The faster the slider moves, the louder the sound.
class SliderSound {
  public:
    void Start(std::string_view id);
    void Update(float movedShare);  // how far it moved in this frame; 1 is its whole range
    void Stop();

  private:
    engine::Voice m_Loop;
    float m_Loudness = 0.0f;  // negative while the slider moves back
};

// The nearest of these sliders that the pointer touches. Null if a split joint's selector lies there, too, as
// that has priority.
EdgeSlider* SliderUnderMouse(uint32_t layerMask);
// The slider of a piston or spring that the player takes hold of in this frame, or null.
EdgeSlider* PressedSlider();

// The stored value, clamped to 0..1: files can hold any number.
template <class Proxy>
float SliderValueOf(const Proxy& proxy) {
    return std::isfinite(proxy.m_NormalizedValue) ? engine::Clamp01(proxy.m_NormalizedValue) : 0.5f;
}

// From the pointer to the slider, in pixels.
engine::Vector2 OffsetFromPointer(engine::Vector3 sliderPosition, engine::Vector2 pointer);
