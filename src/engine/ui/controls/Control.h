#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

// Base of everything that can be pressed: buttons, toggles, sliders and the like. A control gets brighter
// under the pointer. While it can't be used, it is pale, but the pointer still can't hit what is behind it.
class Control : public Widget, public HoverListener, public PressListener {
    FIELDS(Control)
  public:
    bool m_IsInteractable = true;
    bool IsInteractable() const;  // also requires that all CanvasGroups above are interactable

    bool IsHovered() const { return m_IsHovered; }

    void ModifyLook(Look& look) const override;
    void PointerEntered() override;
    void PointerLeft() override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void Update() override;
    void Disabled() override;

  private:
    float TargetLight() const;

    bool m_IsHovered = false;
    bool m_IsPressed = false;
    float m_Light = 0.0f;  // how much brighter the control is drawn now; moves towards TargetLight()
};

}  // namespace engine
