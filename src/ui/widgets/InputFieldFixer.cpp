/*
 * Turns the text field off as soon as the wheel moves and on again once it has rested for half a
 * second.
 */
#include "ui/widgets/InputFieldFixer.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/ui/controls/TextField.h"

FIELDS_OF(InputFieldFixer)

void InputFieldFixer::Started() {
    _input = Object().Get<engine::TextField>();
}

void InputFieldFixer::Update() {
    const float now = engine::Time::UnscaledNow();
    if (!engine::Approximately(engine::Input::Wheel(), 0.0f)) {
        _input->SetEnabled(false);
        // Each further movement postpones this: after the last one at 10.0 s the field returns
        // after 10.5 s.
        m_TimeToEnable = now + 0.5f;
    } else if (now > m_TimeToEnable) {
        _input->SetEnabled(true);
    }
}
