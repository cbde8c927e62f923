#include "engine/ui/PhonePlacement.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Layout.h"

namespace engine {

FIELDS_OF(PhonePlacement, m_Anchors, m_Position, m_Size, m_Cell)

void PhonePlacement::Fit() {
    if (Device::IsPhone() == m_Normal.has_value()) return KeepOnScreen();
    Element& element = *Object().Get<Element>();
    // This is the wanted size. A layout may have given the element another one, but that fitted the previous
    // kind of screen.
    auto* grid = m_Cell ? Object().Get<Layout>() : nullptr;
    const Placement now{element.GetAnchors(), element.Position(), element.SizeBeyondAnchors(),
                        grid ? grid->m_Cell : Vector2()};
    Placement next = now;
    if (const auto normal = std::exchange(m_Normal, std::nullopt)) {
        if (m_Anchors) next.anchors = normal->anchors;
        if (m_Position) next.position = normal->position;
        if (m_Size) next.size = normal->size;
        next.cell = normal->cell;
    } else {
        m_Normal = now;
        next = {m_Anchors.value_or(now.anchors), m_Position.value_or(now.position), m_Size.value_or(now.size),
                m_Cell.value_or(now.cell)};
    }
    if (grid) grid->m_Cell = next.cell;
    element.SetAnchors(next.anchors);
    const Vector2 low = next.position - Scale(next.size, element.Pivot());
    element.SetOffsets(low, low + next.size);
    KeepOnScreen();
}

// Moves a window of a small phone back onto the screen, and makes it narrower if it is too wide.
void PhonePlacement::KeepOnScreen() const {
    constexpr float Margin = 8.0f;
    Element& element = *Object().Get<Element>();
    const Element *parent = element.ParentElement(), *canvas = element.GetCanvas();
    const Anchors& anchors = element.GetAnchors();
    if (!m_Normal || !parent || !canvas || anchors.low.x != anchors.high.x) return;
    const bool isInPanel = parent->Size().x < canvas->Size().x;
    if (isInPanel && !m_Position) return;  // the element moves with its panel
    const float room = canvas->Size().x, width = std::min(element.Size().x, room - 2.0f * Margin);
    // Converts the distance between the left sides of the screen and the element to a value for
    // Element::SetPosition.
    const float toPlace = element.Pivot().x * width - anchors.low.x * parent->Size().x -
                          parent->PixelRect().x / element.GetCanvas()->PixelsPerUnit();
    const Vector2 position = element.Position();
    const float wanted = m_Position ? m_Position->x : position.x;
    const float left = std::clamp(wanted - toPlace, Margin, std::max(room - Margin - width, Margin));
    if (width < element.Size().x) element.SetSize({width, element.PreferredSize().y});
    if (std::abs(left + toPlace - position.x) > 0.01f) element.SetPosition({left + toPlace, position.y});
}

}  // namespace engine
