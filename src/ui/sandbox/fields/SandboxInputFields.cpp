#include "ui/sandbox/fields/SandboxInputFields.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/TextField.h"
#include "ui/sandbox/fields/SandboxInputField.h"

bool SandboxInputFields::InputFieldHasFocus() {
    if (m_FrameOfEscape == engine::Time::FrameCount()) return true;
    return std::ranges::any_of(m_InputFields, [](const auto& field) {
        return field && field->Object().IsActiveInTree() && field->m_InputField->HasFocus();
    });
}
