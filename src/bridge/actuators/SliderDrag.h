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

// The slider colliders under the pointer. Empty if a split joint's selector lies there too, which has
// priority. `hits` is the memory for them.
std::span<engine::PolygonCollider2D* const> SlidersUnderMouse(std::span<engine::PolygonCollider2D*> hits,
                                                              uint32_t layerMask);

// The slider that a press would drag, or null.
template <class Slider>
Slider* SliderUnderMouse(uint32_t layerMask) {
    if (engine::Input::IsFinger()) {
        const engine::SceneObject* handle = FindNearestHandle(engine::Input::PointerPosition());
        return handle ? handle->Get<Slider>() : nullptr;
    }
    engine::PolygonCollider2D* hits[32];
    for (const engine::PolygonCollider2D* collider : SlidersUnderMouse(hits, layerMask)) {
        auto* slider = collider->Object().GetInParents<Slider>();
        if (slider && slider->m_Handle && slider->m_Handle->IsOn()) return slider;
    }
    return nullptr;
}

// The stored value, clamped to 0..1: files can hold any number.
template <class Proxy>
float SliderValueOf(const Proxy& proxy) {
    return std::isfinite(proxy.m_NormalizedValue) ? engine::Clamp01(proxy.m_NormalizedValue) : 0.5f;
}

// From the pointer to the slider, in pixels.
engine::Vector2 OffsetFromPointer(engine::Vector3 sliderPosition, engine::Vector2 pointer);
