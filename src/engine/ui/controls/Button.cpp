/*
 * Passes a click with button 0 on to m_OnClick while the control and the groups above it are
 * interactable.
 */
#include "engine/ui/controls/Button.h"

#include "engine/content/FieldValues.h"

namespace engine {

void Button::Clicked(PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) m_OnClick.Invoke();
}

FIELDS_OF_DERIVED(Button, Control)

}  // namespace engine
