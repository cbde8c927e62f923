#pragma once

#include "engine/math/Color.h"
#include "ui/Window.h"

namespace engine {
class Button;
}
class ColorPicker;

// The window for the color of the selected custom shape. There is no OK button: the shape gets the color
// whenever the pointer's button is released.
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
