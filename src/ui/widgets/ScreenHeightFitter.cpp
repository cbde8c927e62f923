/*
 * Sets the window's height in every frame: with the default fields, a canvas 600 units high gives
 * 584, and one of 900 gives 640.
 */
#include "ui/widgets/ScreenHeightFitter.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Canvas.h"

FIELDS_OF(ScreenHeightFitter, m_MaxHeight, m_Margin)

void ScreenHeightFitter::Update() {
    engine::Element& window = *Object().Get<engine::Element>();
    const float room = window.GetCanvas()->Size().y - 2.0f * m_Margin;
    window.SetSize({window.PreferredSize().x, std::min(room, m_MaxHeight)});
}
