/*
 * Paints the selection and then the blinking caret over a text field that has the focus. It keeps
 * no state of its own: each call reads the caret, anchor and colors from a field among its
 * parents. The layout of that field's label supplies the stops between the letters, from which all
 * rectangles are made.
 */
#include "engine/ui/controls/Caret.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"

namespace engine {

FIELDS_OF_DERIVED(Caret, Graphic)

namespace {

using CaretStop = TextLayout::CaretStop;

// In seconds; the caret is visible for this time, then hidden for the same time.
constexpr float BlinkTime = 0.55f;

}  // namespace

void Caret::Paint(const Brush& brush, const Rect&) const {
    const TextField* field = Object().GetInParents<TextField>();
    const Label* label = field ? field->m_Label.Get() : nullptr;
    if (!label || !field->HasFocus()) return;
    const Label::Letters letters = label->GetLetters();
    const Vector2 shift = label->GetElement().Position();
    const int from = std::min(field->m_Caret, field->m_Anchor),
              to = std::max(field->m_Caret, field->m_Anchor);
    // A rectangle as high as the line, which begins between two letters.
    const auto rectAt = [&](const CaretStop& stop, float width) {
        const auto line = static_cast<size_t>(stop.line);
        const std::vector<float>& tops = letters.layout.lineTops;
        const float top = tops.size() > line ? tops[line] : 0.0f;
        // The next line's top serves as this line's bottom. Without one, the rectangle has no
        // height.
        const float bottom = tops.size() > line + 1 ? tops[line + 1] : top;
        // The layout is in pixels, but `width` is already in units, so only the stop and the
        // height are divided.
        const Vector2 corner =
            letters.upperLeft + shift + Vector2(stop.x, bottom) * (1.0f / letters.pixelsPerUnit);
        return Rect{corner.x, corner.y, width, (top - bottom) / letters.pixelsPerUnit};
    };
    const std::vector<CaretStop>& caretStops = letters.layout.caretStops;
    // Marks the selection letter by letter.
    for (size_t i = 0; i + 1 < caretStops.size(); i++) {
        // `to` is excluded: from 2 to 5 marks the letters 2, 3 and 4. A stop whose successor is on
        // another line ends its line and is skipped.
        if (caretStops[i].character < from || caretStops[i].character >= to ||
            caretStops[i].line != caretStops[i + 1].line)
            continue;
        CaretStop left = caretStops[i];
        // A letter with a negative width lies to the left of its stop: x 40 and width -6 mark 34
        // to 40.
        left.x += std::min(left.width, 0.0f);
        brush.Fill(rectAt(left, std::fabs(left.width) / letters.pixelsPerUnit), field->m_SelectionColor);
    }
    const float sinceMove = Time::UnscaledNow() - field->m_LastMove;
    // Searches from the end, so that the last of several stops for the same character wins.
    const auto caret = std::find_if(caretStops.rbegin(), caretStops.rend(),
                                    [&](const CaretStop& stop) { return stop.character <= field->m_Caret; });
    // The blinking restarts with each move: visible after 0.3 seconds, hidden after 0.8, visible
    // again after 1.2.
    if (caret != caretStops.rend() && std::fmod(sinceMove, 2.0f * BlinkTime) < BlinkTime)
        brush.Fill(rectAt(*caret, field->m_CaretWidth), field->m_CaretColor);
}

}  // namespace engine
