#pragma once

#include "engine/math/Color.h"
#include "ui/Window.h"

namespace engine {
class Button;
}
class ColorPicker;

// The window that chooses the color of the selected custom shape. The shape takes the new color each time the
// mouse button is released, so there is no OK button.
class Panel_ColorPicker : public Window {
    FIELDS(Panel_ColorPicker)
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<ColorPicker> m_ColorPicker;

    void Open(engine::Color color);
    void Close();
    static bool PointerOverPaletteGradient();

    void Created() override;
    void Update() override;

  private:
    void OnCancel();
    void ApplyColor() const;
};
