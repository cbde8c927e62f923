/*
 * Lays the element over m_Of while that is active, and otherwise back at m_Home. LaidOut stores
 * m_Home before its first move, since Find reads it without a check. It then applies what Find
 * returns and arranges the element again, unless position and size already match.
 */
#include "ui/widgets/TakesPlace.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

FIELDS_OF(TakesPlace, m_Of)

void TakesPlace::LaidOut() {
    auto& element = *Object().Get<engine::Element>();
    if (!m_Home) m_Home = {element.GetAnchors(), element.Position(), element.Size()};
    const Place place = Find(element);
    if (place.position == element.Position() && place.size == element.Size()) return;
    element.SetAnchors(place.anchors);
    element.SetSize(place.size);
    element.SetPosition(place.position);
    engine::Layout::Arrange(element);
}

TakesPlace::Place TakesPlace::Find(const engine::Element& element) const {
    const engine::Canvas* canvas = element.GetCanvas();
    if (!canvas || !m_Of || !m_Of->Object().IsActiveInTree()) return *m_Home;
    const engine::Rect pixels = m_Of->PixelRect();
    const float scale = 1.0f / canvas->PixelsPerUnit();
    // The place is measured in the whole canvas, so the element's own anchors are replaced by
    // empty ones; m_Home brings them back.
    return {{{}, {}}, pixels.Min() * scale, pixels.Size() * scale};
}
