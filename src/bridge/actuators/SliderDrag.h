#pragma once

#include <cmath>
#include <cstdint>
#include <span>

#include "bridge/tools/FingerPicking.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector2.h"
#include "engine/picking/Picking.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Input.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"

// What the sliders of springs and pistons share while the player drags them.

// A loop that is as loud as the slider is fast.
class SliderSound {
  public:
    void Start(std::string_view id);
    void Update(float movedShare);  // of the slider's whole way, in this frame
    void Stop();

  private:
    engine::Voice m_Loop;
    float m_Loudness = 0.0f;  // with the sign of the movement
};

// The flat colliders below the pointer, none when a selector of a split joint lies over them.
std::span<engine::PolygonCollider2D* const> SlidersUnderMouse(uint32_t layerMask);

template <class Slider>
Slider* SliderUnderMouse(uint32_t layerMask) {
    if (engine::Input::IsFinger()) {
        const engine::SceneObject* handle = FindNearestHandle(engine::Input::PointerPosition());
        return handle ? handle->Get<Slider>() : nullptr;
    }
    for (const engine::PolygonCollider2D* collider : SlidersUnderMouse(layerMask)) {
        auto* slider = collider->Object().GetInParents<Slider>();
        if (slider && slider->m_Handle && slider->m_Handle->IsOn()) return slider;
    }
    return nullptr;
}

// Files can hold any number.
template <class Proxy>
float SliderValueOf(const Proxy& proxy) {
    return std::isfinite(proxy.m_NormalizedValue) ? engine::Clamp01(proxy.m_NormalizedValue) : 0.5f;
}

// Where the pointer has to be for a slider at this place.
engine::Vector2 OffsetFromPointer(engine::Vector3 sliderPosition, engine::Vector2 pointer);
