/*
 * Lays out each character by itself and centers it in a cell of fixed width, so that columns line
 * up in a proportional font too.
 */
#include "dev/drawing/MonospaceLabel.h"

#include "engine/content/FieldValues.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Brush.h"

FIELDS_OF_DERIVED(MonospaceLabel, Label)

void MonospaceLabel::Paint(const engine::Brush& brush, const engine::Rect& rect) const {
    const float pixelsPerUnit = brush.PixelsPerUnit();
    const engine::TextStyle style{
        .size = m_TextSize * pixelsPerUnit, .color = m_Color, .isBold = m_IsBold, .hasMarkup = false};
    // In the label's units, not pixels: a text size of 20 gives cells of 14.4 by 28.
    const engine::Vector2 cell(0.72f * m_TextSize, 1.4f * m_TextSize);
    const std::string text = Text();
    engine::Vector2 position(rect.x, rect.Max().y);
    // The old end becomes the next start, and `end` moves one byte past it.
    for (size_t start = 0, end = 1; start < text.size(); start = end++) {
        while (end < text.size() && (text[end] & 0xC0) == 0x80) end++;  // the rest of a UTF-8 character
        if (text[start] == '\n') position = {rect.x, position.y - cell.y};
        // Line breaks take up no cell, so "\r\n" works like "\n".
        if (text[start] == '\n' || text[start] == '\r') continue;
        const engine::TextLayout letter = engine::LayOutText(text.substr(start, end - start), style);
        brush.Text(letter, position + engine::Vector2((cell.x - letter.size.x / pixelsPerUnit) / 2.0f, 0.0f),
                   pixelsPerUnit);
        position.x += cell.x;
    }
}
