//INC
void LineTracerNode::Tint(engine::Color color) {
    if (auto* image = Object().Get<engine::Image>()) image->m_Color = color;
}

FIELDS_OF(LineTracerNode, normalColor, highlightedColor)
