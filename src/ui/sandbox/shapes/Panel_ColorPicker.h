#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class ColorPicker;

// Chooses the color of the selected custom shape. There is nothing to confirm: the shape takes the color
// whenever the pointer's button comes up.
class Panel_ColorPicker : public engine::Component {
    FIELDS(Panel_ColorPicker)
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<ColorPicker> m_ColorPicker;

    void Open(engine::Color color);
    void Close();
    static bool PointerOverPaletteGradient();

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    void OnCancel();
    void ApplyColor() const;
};
