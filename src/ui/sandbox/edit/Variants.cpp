/*
 * Finds an object's place among its templates by name and steps through them in a circle.
 */
#include "ui/sandbox/edit/Variants.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/utils/UtilsFormat.h"

// Stops at the first template with the object's name. Without a match the index runs to the end,
// which Current reports as null.
Variants::Variants(Templates templates, const engine::Component& object) : m_Templates(std::move(templates)) {
    while (m_Index < m_Templates.size() && m_Templates[m_Index]->name != object.Object().name) m_Index++;
}

const engine::SceneObject* Variants::Current() const {
    return m_Index < m_Templates.size() ? m_Templates[m_Index].Get() : nullptr;
}

const engine::SceneObject* Variants::Next() const {
    // The remainder wraps around: of 3 templates, index 2 is followed by (2 + 1) % 3 = 0.
    return Current() && m_Templates.size() > 1 ? m_Templates[(m_Index + 1) % m_Templates.size()].Get()
                                               : nullptr;
}

void Variants::ShowOn(engine::Button& button, engine::Label& text) const {
    button.Object().SetActive(m_Templates.size() > 1);
    // The text stays as it was if the object is none of the variants.
    if (Current())
        text.SetText(Utils::FormatVariant(static_cast<int>(m_Index), static_cast<int>(m_Templates.size())));
}
