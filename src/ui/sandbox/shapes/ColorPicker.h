#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class RawImage;
class Slider;
class TextField;
}  // namespace engine
class ColorPalette;

// Lets the player choose a color in four ways: on a palette, by hue, by red, green and blue, or as a hex
// code. CurrentColor returns exactly the color that was set until the player changes it, so merely opening a
// picker is no edit.
class ColorPicker : public engine::Component {
    FIELDS(ColorPicker)
    engine::Ref<ColorPalette> m_Palette;
    engine::Ref<engine::Slider> m_HueSlider, m_RedSlider, m_GreenSlider, m_BlueSlider;
    engine::Ref<engine::RawImage> m_Rainbow;
    engine::Ref<engine::TextField> m_HexInput;
    engine::Ref<engine::Image> m_Preview;

    engine::Color CurrentColor() const { return m_Color; }
    void SetColor(engine::Color color);

    void Created() override;

  private:
    void OnHsvChanged(float hue, engine::Vector2 shade);
    void OnChannelChanged(float engine::Color::*channel, float byte);
    void OnHexTyped(const std::string& text);
    void UpdateColor(engine::Color color);
    void ShowColor();
    void ShowHex();

    engine::Color m_Color;
    // Stored besides m_Color, because a grey color has no hue and black has no saturation.
    float m_Hue = 0.0f;
    engine::Vector2 m_Shade;
    bool m_IsRefreshing = false;  // true while code sets the controls; their events are ignored then
};
