#pragma once

#include <cmath>
#include <cstdint>

#include "bridge/tools/PointerDrag.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "engine/sound/Sound.h"
#include "foundation/ScopedState.h"

class EdgeSlider;

// The looping sound of a dragged slider. The faster the slider moves, the louder the sound.
class SliderSound {
  public:
    void Start(std::string_view id);
    void Update(float change);  // how far it moved in this frame; 1 is its whole range
    void Stop();

  private:
    engine::Voice m_Loop;
    float m_Loudness = 0.0f;  // negative while the slider moves back
};

// Drags the slider of a piston or spring. Pistons and BridgeSprings share this state, because the player
// drags one slider at a time.
class SliderDrag {
  public:
    static inline LevelScoped<engine::Ref<EdgeSlider>> m_SliderFollowingMouse{};
    static inline LevelScoped<float> m_NormalizedSliderValueWhenStartMoving{0.0f};

    static void UpdateManual();
    static void StartMovingSlider(EdgeSlider* slider);
    static void UpdateMovingSlider();
    static void ForceSliderRelease();  // ends the drag as one step of undo
    static void CancelSliderDrag();    // ends the drag and puts the slider back
    static void ForceStopSliderFollowingMouse();

  private:
    static inline LevelScoped<PointerDrag> m_Drag{};
    static inline LevelScoped<engine::Vector3> m_TargetWhenStartMoving{};
    static inline LevelScoped<float> m_LastSliderValue{0.0f};  // in the previous frame of a drag, 0 to 1
    static inline SliderSound m_Sound;
};

// The nearest of these sliders that the pointer touches. Null if a split joint's selector lies there, too, as
// that has priority.
EdgeSlider* SliderUnderMouse(uint32_t layerMask);

// The stored value, clamped to 0..1: files can hold any number.
template <class Proxy>
float SliderValueOf(const Proxy& proxy) {
    return std::isfinite(proxy.m_NormalizedValue) ? engine::Clamp01(proxy.m_NormalizedValue) : 0.5f;
}
