/*
 * Colors the node's image as the pointer enters and leaves. Without an image, nothing happens.
 */
#include "ui/build/bars/LineTracerNode.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

void LineTracerNode::Tint(engine::Color color) {
    if (auto* image = Object().Get<engine::Image>()) image->m_Color = color;
}

FIELDS_OF(LineTracerNode, normalColor, highlightedColor)
