/*
 * Draws the square of shades for one hue and reports presses and drags on it to the listeners of
 * m_OnPick. A pick doesn't move the mark by itself; that happens when Show is called with the new
 * shade.
 */
#include "ui/sandbox/shapes/ColorPalette.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"
#include "engine/ui/Element.h"

FIELDS_OF_DERIVED(ColorPalette, engine::RawImage, m_Mark)

void ColorPalette::Show(float hue, engine::Vector2 shade) {
    m_Mark->SetAnchors({shade, shade});
    // A new shade only moves the mark; the texture is rebuilt for a new hue.
    if (hue == m_Hue) return;
    m_Hue = hue;
    constexpr int Side = 32;
    // Divides by 31, so that pixels 0 and 31 give exactly 0 and 1.
    const auto fraction = [](int pixel) { return static_cast<float>(pixel) / (Side - 1); };
    const auto shades = std::make_shared<engine::Texture>(Side, Side);
    for (int y = 0; y < Side; y++)
        for (int x = 0; x < Side; x++)
            shades->SetPixel(x, y, engine::Color::FromHsv(hue, fraction(x), fraction(y)));
    m_Texture = shades;
}

void ColorPalette::PointerDown(engine::PointerEvent& event) {
    // Must be stored before Dragged reports a pick, because PressCancelled returns to it.
    m_ShadeBeforePress = m_Mark->GetAnchors().low;
    Dragged(event);
}

void ColorPalette::Dragged(engine::PointerEvent& event) {
    if (event.button != 0) return;
    const engine::Rect rect = GetElement().LocalRect();
    const engine::Vector2 position = GetElement().PixelsToLocal(event.position) - rect.Min();
    // Dragging beyond the square picks its edge: x = 250 at a width of 200 gives 1.
    m_OnPick.Invoke({engine::Clamp01(position.x / rect.width), engine::Clamp01(position.y / rect.height)});
}
