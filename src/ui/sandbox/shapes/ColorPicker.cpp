/*
 * Keeps one color in step across a palette, sliders, a hex field and a preview. The handlers of
 * the controls set m_Color, m_Hue and m_Shade, then ShowColor writes them to the palette, the
 * sliders and the preview, and ShowHex to the hex field. Both raise m_IsRefreshing meanwhile,
 * because setting a control may raise its event, which would round the color or start the handlers
 * again.
 */
#include "ui/sandbox/shapes/ColorPicker.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/utils/Utils.h"
#include "ui/sandbox/shapes/ColorPalette.h"

using engine::Color;

FIELDS_OF(ColorPicker, m_Palette, m_HueSlider, m_RedSlider, m_GreenSlider, m_BlueSlider, m_Rainbow,
          m_HexInput, m_Preview)

namespace {

std::shared_ptr<const engine::Texture> MakeRainbow() {
    constexpr int Width = 96;
    const auto rainbow = std::make_shared<engine::Texture>(Width, 1);
    // Takes the hue at the middle of each pixel: pixel 0 gives about 0.005 and pixel 95 about
    // 0.995.
    for (int x = 0; x < Width; x++)
        rainbow->SetPixel(x, 0, Color::FromHsv((static_cast<float>(x) + 0.5f) / Width, 1.0f, 1.0f));
    return rainbow;
}

}  // namespace

void ColorPicker::Created() {
    m_Rainbow->m_Texture = MakeRainbow();
    m_Palette->m_OnPick.Add(this, [this](engine::Vector2 shade) { OnHsvChanged(m_Hue, shade); });
    m_HueSlider->m_OnChange.Add(this, [this](float hue) { OnHsvChanged(hue, m_Shade); });
    m_RedSlider->m_OnChange.Add(this, [this](float byte) { OnChannelChanged(&Color::r, byte); });
    m_GreenSlider->m_OnChange.Add(this, [this](float byte) { OnChannelChanged(&Color::g, byte); });
    m_BlueSlider->m_OnChange.Add(this, [this](float byte) { OnChannelChanged(&Color::b, byte); });
    m_HexInput->m_OnChange.Add(this, [this](const std::string& text) { OnHexTyped(text); });
    // Replaces a code left incomplete with that of the current color.
    m_HexInput->m_OnEndEdit.Add(this, [this](const std::string&) { ShowHex(); });
}

void ColorPicker::SetColor(Color color) {
    UpdateColor(color);
    ShowHex();
}

// Rounds the color to whole bytes, because levels store it like that.
void ColorPicker::OnHsvChanged(float hue, engine::Vector2 shade) {
    if (m_IsRefreshing) return;
    // Hue and shade stay unrounded, and apart from m_Color. Dragging to black and back up thus
    // keeps the saturation.
    m_Hue = hue;
    m_Shade = shade;
    const Color exact = Color::FromHsv(hue, shade.x, shade.y);
    m_Color = Color::FromBytes(engine::ToByte(exact.r), engine::ToByte(exact.g), engine::ToByte(exact.b));
    ShowColor();
    ShowHex();
}

void ColorPicker::OnChannelChanged(float Color::*channel, float byte) {
    if (m_IsRefreshing) return;
    Color color = m_Color;
    // The sliders count in bytes, the color from 0 to 1: 51 becomes 0.2.
    color.*channel = byte / 255.0f;
    SetColor(color);
}

// Takes the color as soon as the text is a complete hex code, but doesn't change the text during typing.
void ColorPicker::OnHexTyped(const std::string& text) {
    Color typed;
    if (!m_IsRefreshing && Color::TryParse(Utils::Trim(text), typed)) UpdateColor(typed.WithAlpha(1.0f));
}

void ColorPicker::UpdateColor(Color color) {
    m_Color = color;
    float hue = 0.0f;
    color.ToHsv(hue, m_Shade.x, m_Shade.y);
    // A grey has saturation 0 and no hue of its own, so the palette and the hue slider stay at the
    // last one.
    if (m_Shade.x > 0.0f) m_Hue = hue;
    ShowColor();
}

void ColorPicker::ShowColor() {
    m_IsRefreshing = true;
    // Only the preview is made opaque here; m_Color keeps its alpha for CurrentColor.
    m_Preview->m_Color = m_Color.WithAlpha(1.0f);
    m_Palette->Show(m_Hue, m_Shade);
    m_HueSlider->SetValue(m_Hue);
    m_RedSlider->SetValue(engine::ToByte(m_Color.r));
    m_GreenSlider->SetValue(engine::ToByte(m_Color.g));
    m_BlueSlider->SetValue(engine::ToByte(m_Color.b));
    m_IsRefreshing = false;
}

void ColorPicker::ShowHex() {
    m_IsRefreshing = true;
    m_HexInput->SetText("#" + m_Color.ToHex());
    m_IsRefreshing = false;
}
