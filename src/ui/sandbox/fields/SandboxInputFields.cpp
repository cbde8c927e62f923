/*
 * Searches the registered fields for one that is active and has the focus, skipping empty
 * references and hidden fields.
 */
#include "ui/sandbox/fields/SandboxInputFields.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/TextField.h"
#include "ui/sandbox/fields/SandboxInputField.h"

bool SandboxInputFields::InputFieldHasFocus() {
    return std::ranges::any_of(m_InputFields, [](const auto& field) {
        return field && field->Object().IsActiveInTree() && field->m_InputField->HasFocus();
    });
}
