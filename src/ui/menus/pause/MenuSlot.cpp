/*
 * Passes the pointer's arrival on to a single callback, together with the slot itself; setting
 * another callback replaces the first.
 */
#include "ui/menus/pause/MenuSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"

FIELDS_OF(MenuSlot, m_Button, m_Background, m_Text)

void MenuSlot::SetPointerEnterCallback(OnPointerEnterDelegate callback) {
    m_OnPointerEnterCallback = std::move(callback);
}

void MenuSlot::PointerEntered() {
    if (m_OnPointerEnterCallback) m_OnPointerEnterCallback(*this);
}
