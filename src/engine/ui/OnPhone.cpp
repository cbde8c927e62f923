/*
 * Switches an element between its usual place and its phone place when the shape of the screen
 * changes, remembering the usual one in m_Usual meanwhile.
 */
#include "engine/ui/OnPhone.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Fingertip.h"

namespace engine {

FIELDS_OF(OnPhone, m_Anchors, m_Position, m_Size)

void OnPhone::Fit() {
    // Both sides agree while the element already stands where this screen needs it.
    if (IsPhoneShaped() == m_Usual.has_value()) return;
    Element& element = *Object().Get<Element>();
    // Not the size that a layout has given it: that belongs to the screen as it was.
    const Place now{element.GetAnchors(), element.Position(), element.SizeBeyondAnchors()};
    Place next = now;
    // Going back restores only the fields that differ on phones, so changes made to the others
    // meanwhile survive.
    if (const auto usual = std::exchange(m_Usual, std::nullopt)) {
        if (m_Anchors) next.anchors = usual->anchors;
        if (m_Position) next.position = usual->position;
        if (m_Size) next.size = usual->size;
    } else {
        m_Usual = now;
        next = {m_Anchors.value_or(now.anchors), m_Position.value_or(now.position),
                m_Size.value_or(now.size)};
    }
    element.SetAnchors(next.anchors);
    // With position 100, size 200 and pivot 0.5, the offsets become 0 and 200.
    const Vector2 low = next.position - Scale(next.size, element.Pivot());
    element.SetOffsets(low, low + next.size);
}

}  // namespace engine
