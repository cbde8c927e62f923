/*
 * Clicks and code both go through SetOn(), which stores the state and updates the mark before it
 * calls the listeners, and does nothing if the state is the same.
 */
#include "engine/ui/controls/Toggle.h"

#include "engine/content/FieldValues.h"

namespace engine {

void Toggle::SetOn(bool on) {
    if (m_IsOn == on) return;
    m_IsOn = on;
    ShowMark();
    m_OnChange.Invoke(on);
}

void Toggle::ShowMark() {
    if (m_Mark) m_Mark->SetActive(m_IsOn);
}

void Toggle::Created() {
    ShowMark();
}

void Toggle::Clicked(PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) SetOn(!m_IsOn);
}

FIELDS_OF_DERIVED(Toggle, Control, m_IsOn, Optional, m_Mark)

}  // namespace engine
