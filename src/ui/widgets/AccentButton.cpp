/*
 * Compares in each frame whether the button can be pressed with the accent it has now, and changes
 * the colors just when the two differ.
 */
#include "ui/widgets/AccentButton.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "ui/PanelHelpers.h"

FIELDS_OF(AccentButton)

void AccentButton::LateUpdate() {
    const auto& button = *Object().Get<engine::Button>();
    if (button.IsInteractable() != m_HasAccent) SetAccent(button, m_HasAccent = !m_HasAccent);
}
