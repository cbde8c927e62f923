/*
 * Turns pointer events into a light that glides towards its target. The events only set flags;
 * Update() moves m_Light a step each frame, and ModifyLook() passes it on for drawing.
 */
#include "engine/ui/controls/Control.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/CanvasGroup.h"

namespace engine {

FIELDS_OF_DERIVED(Control, Widget, m_IsInteractable)

namespace {

constexpr float HoverLight = 0.14f;
constexpr float PressLight = -0.18f;
constexpr float LightPerSecond = 2.5f;
constexpr float DisabledAlpha = 0.55f;

}  // namespace

bool Control::IsInteractable() const {
    if (!m_IsInteractable) return false;
    // Starts at the control's own object, so a group on that object counts, too.
    for (const SceneObject* object = &Object(); object; object = object->Parent())
        if (const CanvasGroup* group = object->Get<CanvasGroup>(); group && !group->m_IsInteractable)
            return false;
    return true;
}

float Control::TargetLight() const {
    const float light = m_IsPressed ? PressLight : m_IsHovered ? HoverLight : 0.0f;
    // The light is tested first, which spares idle controls the walk up their parents.
    return light != 0.0f && IsInteractable() ? light : 0.0f;
}

void Control::ModifyLook(Look& look) const {
    look.light = m_Light;
    if (!m_IsInteractable || !look.isInteractable) look.alpha *= DisabledAlpha;
}

void Control::Update() {
    const float step = LightPerSecond * Time::UnscaledFrameTime();
    // The clamp prevents overshooting. From 0 to HoverLight takes 0.14 / 2.5, about 0.06 seconds,
    // even while game time is slowed.
    m_Light += std::clamp(TargetLight() - m_Light, -step, step);
}

void Control::PointerEntered() {
    m_IsHovered = true;
}
void Control::PointerLeft() {
    m_IsHovered = false;
}

void Control::PointerDown(PointerEvent& event) {
    if (event.button == 0) m_IsPressed = true;
}
void Control::PointerUp(PointerEvent& event) {
    if (event.button == 0) m_IsPressed = false;
}

// Without this reset, a control that is enabled again could start out lit or pressed.
void Control::Disabled() {
    m_IsHovered = m_IsPressed = false;
    m_Light = 0.0f;
}

}  // namespace engine
