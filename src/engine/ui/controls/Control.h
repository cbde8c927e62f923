#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Widget.h"

namespace engine {

// What can be pressed: buttons, toggles, sliders and the like. It lights up under the pointer, and pales
// while it can't be used; it then still takes hits.
class Control : public Widget, public HoverListener, public PressListener {
    FIELDS(Control)
  public:
    bool m_IsInteractable = true;
    bool IsInteractable() const;  // its own switch, and those of all groups above

    bool IsHovered() const { return m_IsHovered; }

    void Change(Look& look) const override;
    void PointerEntered() override;
    void PointerLeft() override;
    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void Update() override;
    void Disabled() override;

  private:
    float WantedLight() const;

    bool m_IsHovered = false;
    bool m_IsPressed = false;
    float m_Light = 0.0f;
};

}  // namespace engine
