#pragma once

#include <memory>

#include "engine/ui/Listeners.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RawImage.h"

// A square with all shades of one hue, from which the player picks a color: saturation grows to the right,
// brightness upwards.
class ColorPalette : public engine::RawImage, public engine::PressListener, public engine::DragListener {
    FIELDS(ColorPalette)
  public:
    // Called with saturation (x) and brightness (y), from 0 to 1.
    engine::Listeners<engine::Vector2> m_OnPick;

    void Show(float hue, engine::Vector2 shade);

    void PointerDown(engine::PointerEvent& event) override;
    void PressCancelled() override { m_OnPick.Invoke(m_ShadeBeforePress); }
    void Dragged(engine::PointerEvent& event) override;
    float DragThreshold() const override { return 0.0f; }

  private:
    engine::Ref<engine::Element> m_Mark;
    float m_Hue = -1.0f;  // the hue of the texture; -1 if there is none yet
    engine::Vector2 m_ShadeBeforePress;
};
