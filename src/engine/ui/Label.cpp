#include "engine/ui/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Device.h"
#include "engine/text/LineBreaks.h"
#include "engine/text/Texts.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Fingertip.h"

namespace engine {

// Everything except for the text that a layout depends on. If this is unchanged, a cached layout can be used
// again.
struct Label::Source {
    uint32_t textsVersion;
    Color color;
    Vector2 room;
    float pixelsPerUnit, textSize, minTextSize;
    TextAlign align;
    bool wraps, isBold, hasMarkup, hasTabularDigits, hasEllipsis;
    bool operator==(const Source&) const = default;
};

// A cached layout, and what it was made from.
struct Label::CachedLayout {
    std::string textOrKey;
    Source source;
    TextLayout layout;
    float size = 0.0f;
    bool fits = true;  // only known for FindFit()
    bool IsOf(const std::string& otherText, const Source& otherSource) const {
        return source == otherSource && textOrKey == otherText;
    }
};

std::string Label::Text() const {
    return m_Key.empty() ? m_Text : Texts::Get(m_Key);
}

namespace {

// On a phone, no text is smaller than can be read.
float ReadableSize(const Label& label, float size) {
    const Canvas* canvas = Device::IsPhone() ? label.GetElement().GetCanvas() : nullptr;
    return canvas && !canvas->m_IsInWorld ? std::max(size, MinReadableTextSize()) : size;
}

}  // namespace

float MinReadableTextSize() {
    // The height of capitals, as a share of the text size. Cyrillic letters have a font of their own.
    const float capital = Texts::Language() == "ru" ? 0.72f : 0.78f;
    return CapitalMillimeters / FingerMillimeters * (FingerSize + FingerGap) / capital;
}

void Label::SetText(std::string_view text) {
    m_Key.clear();
    m_Text = text;
}

void Label::SetKey(std::string_view key) {
    m_Key.assign(key);
}

ShapedText Label::Shape(const std::string& text, float size, float pixelsPerUnit) const {
    TextStyle style;
    style.size = size * pixelsPerUnit;
    style.align = m_Align;
    style.color = m_Color;
    style.isBold = m_IsBold;
    style.hasMarkup = m_HasMarkup;
    style.hasTabularDigits = m_HasTabularDigits;
    std::string shown = text;
    if (m_HasEllipsis) std::ranges::replace(shown, '\n', ' ');
    return ShapedText(shown, style);
}

TextLayout Label::LayOut(const std::string& text, float size, float width, float pixelsPerUnit) const {
    return Shape(text, size, pixelsPerUnit).LayOut(m_Wraps ? width * pixelsPerUnit : 0.0f);
}

const std::string& Label::TextOrKey() const {
    return m_Key.empty() ? m_Text : static_cast<const std::string&>(m_Key);
}

// Texts::Version() counts also for labels without a key, because the language decides which fonts are used.
Label::Source Label::SourceFor(Vector2 room, float pixelsPerUnit) const {
    return {Texts::Version(),
            m_Color,
            room,
            pixelsPerUnit,
            ReadableSize(*this, m_TextSize),
            m_MinTextSize > 0.0f ? ReadableSize(*this, m_MinTextSize) : 0.0f,
            m_Align,
            m_Wraps,
            m_IsBold,
            m_HasMarkup,
            m_HasTabularDigits,
            m_HasEllipsis};
}

namespace {

int CountCuts(const TextLayout& layout, const std::string& text, bool (*cuts)(std::string_view, size_t)) {
    int count = 0;
    for (size_t i = 1; i < layout.glyphs.size(); i++)
        if (layout.glyphs[i].line != layout.glyphs[i - 1].line)
            count += cuts(text, static_cast<size_t>(layout.glyphs[i].character));
    return count;
}

// Returns whether a word was too long for its line and had to be cut.
bool HasCutWord(const TextLayout& layout, const std::string& text) {
    return CountCuts(layout, text, CutsWord) > 0;
}

// Removes what begins beyond `width`, from a text that is too wide for it. A stranger's name can be so long
// that it would take seconds to remove this letter by letter.
void RemoveHidden(std::string& text, const TextLayout& layout, float width) {
    int line = -1;
    float left = 0.0f;
    for (const TextLayout::CaretStop& stop : layout.caretStops) {
        if (std::exchange(line, stop.line) != stop.line) left = width;
        if (left < 0.0f) return text.resize(static_cast<size_t>(stop.character));
        left -= std::fabs(stop.width);
    }
}

std::string WithoutLastCharacter(std::string text) {
    while (text.size() > 1 && !BeginsCharacter(text.back())) text.pop_back();
    text.pop_back();
    return text;
}

}  // namespace

// Makes centered text as narrow as possible without adding a line. So the lines have similar lengths, and the
// last one isn't a single short word.
void Label::Balance(TextLayout& layout, const std::string& text, float size, float pixelsPerUnit) const {
    constexpr int Tries = 5;  // finds the width to a sixty-fourth
    if (layout.glyphs.empty() || layout.glyphs.back().line == 0) return;
    const int cuts = CountCuts(layout, text, CutsPhrase);
    ShapedText shaped = Shape(text, size, pixelsPerUnit);
    float enough = layout.size.x / pixelsPerUnit, tooNarrow = 0.5f * enough;
    for (int i = 0; i < Tries; i++) {
        const float width = 0.5f * (tooNarrow + enough);
        TextLayout narrower = shaped.LayOut(width * pixelsPerUnit);
        const bool isGood = narrower.size.y <= layout.size.y && narrower.size.x <= layout.size.x &&
                            CountCuts(narrower, text, CutsPhrase) <= cuts;
        (isGood ? enough : tooNarrow) = width;
        if (isGood) layout = std::move(narrower);
    }
}

// Reduces `size`, down to m_MinTextSize, until the text fits.
TextLayout Label::LayOutFitting(const std::string& text, float& size, Vector2 room,
                                float pixelsPerUnit) const {
    const float minSize = m_MinTextSize > 0.0f ? ReadableSize(*this, m_MinTextSize) : size;
    const auto fits = [&](const TextLayout& layout) {
        const Vector2 pixels = room * pixelsPerUnit;
        return layout.size.x <= pixels.x + 1.0f && layout.size.y <= pixels.y + 1.0f &&
               !HasCutWord(layout, text);
    };
    TextLayout layout = LayOut(text, size, room.x, pixelsPerUnit);
    while (size > minSize && !fits(layout)) {
        size = std::max(size - 1.0f, minSize);
        layout = LayOut(text, size, room.x, pixelsPerUnit);
    }
    return layout;
}

const Label::CachedLayout& Label::GetLayout(Vector2 room, float pixelsPerUnit) const {
    Source source = SourceFor(room, pixelsPerUnit);
    source.textSize = std::min(source.textSize, m_MaxTextSize);
    if (m_Painted && m_Painted->IsOf(TextOrKey(), source)) return *m_Painted;
    m_Painted = std::make_shared<CachedLayout>(TextOrKey(), source);
    std::string text = Text();
    m_Painted->size = source.textSize;
    m_Painted->layout = LayOutFitting(text, m_Painted->size, room, pixelsPerUnit);
    if (m_Wraps && m_Align == TextAlign::Center)
        Balance(m_Painted->layout, text, m_Painted->size, pixelsPerUnit);
    const float width = room.x * pixelsPerUnit + 1.0f;
    if (m_HasEllipsis && m_Painted->layout.size.x > width) RemoveHidden(text, m_Painted->layout, width);
    while (m_HasEllipsis && !text.empty() && m_Painted->layout.size.x > width) {
        text = WithoutLastCharacter(text);
        m_Painted->layout = LayOut(text + "…", m_Painted->size, room.x, pixelsPerUnit);
    }
    return *m_Painted;
}

Vector2 Label::UpperLeft(const CachedLayout& shown, const Rect& rect) const {
    const Vector2 spare = rect.Size() - shown.layout.size * (1.0f / shown.source.pixelsPerUnit);
    const float left = m_Align == TextAlign::Left ? 0.0f : m_Align == TextAlign::Center ? 0.5f : 1.0f;
    const float down = m_VerticalAlign == VerticalAlign::Top      ? 0.0f
                       : m_VerticalAlign == VerticalAlign::Middle ? 0.5f
                                                                  : 1.0f;
    return {rect.x + spare.x * left, rect.Max().y - spare.y * down};
}

void Label::Paint(const Brush& brush, const Rect& rect) const {
    if (m_MaxTextSize <= 0.0f) return;
    // While a label is being scaled, as in a window that opens, the existing letters are drawn larger or
    // smaller. When the scale no longer changes, they are laid out again.
    const float scale = brush.PixelsPerUnit();
    const bool isResting = scale == m_PaintedScale || !m_Painted;
    m_PaintedScale = scale;
    const CachedLayout& shown = GetLayout(rect.Size(), isResting ? scale : m_Painted->source.pixelsPerUnit);
    DrawGlyphs(m_Painted->layout);
    Brush plain = brush;
    // A control that lights up doesn't change the color of its text.
    plain.light = 0.0f;
    plain.Text(shown.layout, UpperLeft(shown, rect), shown.source.pixelsPerUnit);
}

namespace {

float ScaleOf(const Element& element) {
    const Canvas* canvas = element.GetCanvas();
    return canvas ? canvas->PixelsPerUnit() : 1.0f;
}

}  // namespace

// Layouts call this in every frame, mostly for the same text, so the result is cached.
Vector2 Label::Measure(float width) const {
    const float scale = ScaleOf(GetElement());
    const Source source = SourceFor({width, 0.0f}, scale);
    std::shared_ptr<CachedLayout>& known = width > 0.0f ? m_MeasuredForWidth : m_Measured;
    if (!known || !known->IsOf(TextOrKey(), source)) {
        TextLayout layout;  // only the size is kept
        layout.size = LayOut(Text(), source.textSize, width, scale).size;
        known = std::make_shared<CachedLayout>(TextOrKey(), source, std::move(layout));
    }
    return known->layout.size * (1.0f / scale);
}

float Label::PreferredWidth() const {
    return Measure(0.0f).x + 1.0f;  // with one unit to spare, so that rounding can't break the line
}

float Label::PreferredHeight(float width) const {
    return Measure(width).y;
}

Rect Label::TextRect() const {
    const Element& element = GetElement();
    const Rect rect = element.LocalRect();
    const CachedLayout& shown = GetLayout(rect.Size(), ScaleOf(element));
    const Vector2 size = shown.layout.size * (1.0f / shown.source.pixelsPerUnit);
    const Vector2 upperLeft = UpperLeft(shown, rect);
    return {upperLeft.x, upperLeft.y - size.y, size.x, size.y};
}

bool Label::HasCutWords() const {
    const Element& element = GetElement();
    return HasCutWord(GetLayout(element.Size(), ScaleOf(element)).layout, Text());
}

Label::Fit Label::FindFit() const {
    const Element& element = GetElement();
    const Source source = SourceFor(element.Size(), ScaleOf(element));
    if (!m_Fitting || !m_Fitting->IsOf(TextOrKey(), source)) {
        m_Fitting = std::make_shared<CachedLayout>(TextOrKey(), source, TextLayout(), source.textSize);
        const std::string text = Text();
        const TextLayout layout = LayOutFitting(text, m_Fitting->size, source.room, source.pixelsPerUnit);
        m_Fitting->fits =
            layout.size.x <= (source.room.x + 1.0f) * source.pixelsPerUnit && !HasCutWord(layout, text);
    }
    return {m_Fitting->size, m_Fitting->fits};
}

float Label::ShownTextSize() const {
    const Element& element = GetElement();
    return GetLayout(element.Size(), ScaleOf(element)).size;
}

Label::Letters Label::GetLetters() const {
    const Element& element = GetElement();
    const Rect rect = element.LocalRect();
    const CachedLayout& shown = GetLayout(rect.Size(), ScaleOf(element));
    DrawGlyphs(m_Painted->layout);
    return {shown.layout, UpperLeft(shown, rect), shown.source.pixelsPerUnit};
}

std::string Label::LinkAt(Vector2 pixels) const {
    const Letters letters = GetLetters();
    const Vector2 position = (GetElement().PixelsToLocal(pixels) - letters.upperLeft) * letters.pixelsPerUnit;
    for (const TextLayout::Link& link : letters.layout.links)
        if (link.rect.Contains(position)) return link.id;
    return "";
}

FIELDS_OF_DERIVED(Label, Graphic, m_Text, m_Key, m_TextSize, m_MinTextSize, m_Align, m_VerticalAlign, m_Wraps,
                  m_IsBold, m_HasMarkup, m_HasTabularDigits, m_HasEllipsis)

}  // namespace engine
