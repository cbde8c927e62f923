#pragma once

#include <memory>

#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RawImage.h"

// A square with all colors of one hue, from which the player picks one. Saturation grows to the right,
// brightness upwards.
class ColorPalette : public engine::RawImage, public engine::PressListener, public engine::DragListener {
    FIELDS(ColorPalette)
  public:
    engine::Listeners<engine::Vector2> m_OnPick;  // saturation and value

    void Show(float hue, engine::Vector2 shade);

    void PointerDown(engine::PointerEvent& event) override;
    void PressTakenBack() override { m_OnPick.Invoke(m_ShadeBeforePress); }
    void Dragged(engine::PointerEvent& event) override;
    float DragThreshold() const override { return 0.0f; }

  private:
    engine::Ref<engine::Element> m_Mark;
    float m_Hue = -1.0f;  // the hue in the present texture
    engine::Vector2 m_ShadeBeforePress;
};
