/*
 * Compares the element with the placement that GetPlacement wants after each layout, and arranges
 * it again only if position or size differ. The first call keeps the element's own placement,
 * before anything here has moved it. GetPlacement falls back to that whenever the target is
 * missing or hidden.
 */
#include "ui/widgets/MatchElement.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

FIELDS_OF(MatchElement, m_Target)

void MatchElement::LaidOut() {
    auto& element = *Object().Get<engine::Element>();
    if (!m_OwnPlacement) m_OwnPlacement = {element.GetAnchors(), element.Position(), element.Size()};
    const Placement placement = GetPlacement(element);
    if (placement.position == element.Position() && placement.size == element.Size()) return;
    element.SetAnchors(placement.anchors);
    element.SetSize(placement.size);
    element.SetPosition(placement.position);
    engine::Layout::Arrange(element);
}

MatchElement::Placement MatchElement::GetPlacement(const engine::Element& element) const {
    const engine::Canvas* canvas = element.GetCanvas();
    if (!canvas || !m_Target || !m_Target->Object().IsActiveInTree()) return *m_OwnPlacement;
    const engine::Rect pixels = m_Target->PixelRect();
    const float scale = 1.0f / canvas->PixelsPerUnit();
    // From pixels to canvas units: at 2 pixels per unit, a target at (200, 100) of 400 x 60 pixels
    // gives position (100, 50) and size 200 x 30.
    return {{{}, {}}, pixels.Min() * scale, pixels.Size() * scale};
}
