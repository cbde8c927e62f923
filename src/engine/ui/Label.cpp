#include "engine/ui/Label.h"

#include <algorithm>
#include <tuple>

#include "engine/FieldValues.h"
#include "engine/Texts.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"

namespace engine {

// The layout of the text, and all that it was made from.
struct Label::Shown {
    using Source = std::tuple<std::string, uint32_t, float, float, float, float, float, TextAlign, bool, bool,
                              bool, float, float, float, float>;
    Source source;
    TextLayout layout;
    float textSize = 0.0f;
    float pixelsPerUnit = 1.0f;
};

std::string Label::Text() const {
    return m_Key.empty() ? m_Text : Texts::Get(m_Key);
}

void Label::SetText(std::string text) {
    m_Key.clear();
    m_Text = std::move(text);
}

void Label::SetKey(std::string key) {
    m_Key = std::move(key);
}

TextLayout Label::LayOut(float size, float width, float pixelsPerUnit) const {
    TextStyle style;
    style.size = size * pixelsPerUnit;
    style.wrapWidth = m_Wraps ? width * pixelsPerUnit : 0.0f;
    style.align = m_Align;
    style.color = m_Color;
    style.isBold = m_IsBold;
    style.hasMarkup = m_HasMarkup;
    return LayOutText(Text(), style);
}

const Label::Shown& Label::Show(Vector2 room, float pixelsPerUnit) const {
    Shown::Source source(m_Key.empty() ? m_Text : m_Key, m_Key.empty() ? 0 : Texts::Version(), room.x, room.y,
                         pixelsPerUnit, m_TextSize, m_LeastTextSize, m_Align, m_Wraps, m_IsBold, m_HasMarkup,
                         m_Color.r, m_Color.g, m_Color.b, m_Color.a);
    if (m_Shown && m_Shown->source == source) return *m_Shown;
    m_Shown = std::make_shared<Shown>();
    m_Shown->source = std::move(source);
    m_Shown->pixelsPerUnit = pixelsPerUnit;
    const auto fits = [&](const TextLayout& layout) {
        const Vector2 pixels = room * pixelsPerUnit;
        return layout.size.x <= pixels.x + 1.0f && layout.size.y <= pixels.y + 1.0f;
    };
    float size = m_TextSize;
    m_Shown->layout = LayOut(size, room.x, pixelsPerUnit);
    while (m_LeastTextSize > 0.0f && size > m_LeastTextSize && !fits(m_Shown->layout)) {
        size = std::max(size - 1.0f, m_LeastTextSize);
        m_Shown->layout = LayOut(size, room.x, pixelsPerUnit);
    }
    m_Shown->textSize = size;
    return *m_Shown;
}

Vector2 Label::UpperLeft(const Shown& shown, const Rect& rect) const {
    const Vector2 spare = rect.Size() - shown.layout.size * (1.0f / shown.pixelsPerUnit);
    const float left = m_Align == TextAlign::Left ? 0.0f : m_Align == TextAlign::Center ? 0.5f : 1.0f;
    const float down = m_Place == Place::Top ? 0.0f : m_Place == Place::Middle ? 0.5f : 1.0f;
    return {rect.x + spare.x * left, rect.Max().y - spare.y * down};
}

void Label::Paint(const Brush& brush, const Rect& rect) const {
    // While an element is being scaled, its letters are scaled as pictures; once it rests they are drawn
    // anew.
    const float scale = brush.PixelsPerUnit();
    const bool isResting = scale == m_PaintedScale || !m_Shown;
    m_PaintedScale = scale;
    const Shown& shown = Show(rect.Size(), isResting ? scale : m_Shown->pixelsPerUnit);
    Brush plain = brush;
    plain.light = 0.0f;
    plain.Text(shown.layout, UpperLeft(shown, rect), shown.pixelsPerUnit);
}

namespace {

float ScaleOf(const Element& element) {
    const Canvas* canvas = element.GetCanvas();
    return canvas ? canvas->PixelsPerUnit() : 1.0f;
}

}  // namespace

float Label::WantedWidth() const {
    const float scale = ScaleOf(GetElement());
    return LayOut(m_TextSize, 0.0f, scale).size.x / scale + 1.0f;
}

float Label::WantedHeight(float width) const {
    const float scale = ScaleOf(GetElement());
    return LayOut(m_TextSize, width, scale).size.y / scale;
}

Rect Label::TextRect() const {
    const Element& element = GetElement();
    const Rect rect = element.LocalRect();
    const Shown& shown = Show(rect.Size(), ScaleOf(element));
    const Vector2 size = shown.layout.size * (1.0f / shown.pixelsPerUnit);
    const Vector2 upperLeft = UpperLeft(shown, rect);
    return {upperLeft.x, upperLeft.y - size.y, size.x, size.y};
}

float Label::ShownTextSize() const {
    const Element& element = GetElement();
    return Show(element.Size(), ScaleOf(element)).textSize;
}

Label::Letters Label::GetLetters() const {
    const Element& element = GetElement();
    const Rect rect = element.LocalRect();
    const Shown& shown = Show(rect.Size(), ScaleOf(element));
    return {shown.layout, UpperLeft(shown, rect), shown.pixelsPerUnit};
}

std::string Label::LinkAt(Vector2 pixels) const {
    const Letters letters = GetLetters();
    const Vector2 place = (GetElement().PixelsToLocal(pixels) - letters.upperLeft) * letters.pixelsPerUnit;
    for (const TextLayout::Link& link : letters.layout.links)
        if (link.place.Contains(place)) return link.id;
    return "";
}

FIELDS_OF_DERIVED(Label, Graphic, m_Text, m_Key, m_TextSize, m_LeastTextSize, m_Align, m_Place, m_Wraps,
                  m_IsBold, m_HasMarkup)

}  // namespace engine
