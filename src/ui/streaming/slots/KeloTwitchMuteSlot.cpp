/*
 * Shows the name of a muted viewer and lifts the ban when the button is pressed. Init supplies the
 * ban that the button's handler reads.
 */
#include "ui/streaming/slots/KeloTwitchMuteSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "streaming/KeloTwitchBans.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"

FIELDS_OF(KeloTwitchMuteSlot, m_Name, m_RemoveButton, Optional, m_NameSystemFont)

void KeloTwitchMuteSlot::Init(std::shared_ptr<KeloTwitchBan> ban) {
    m_Ban = std::move(ban);
    GameUI::SetAndEnableText(*m_Name, m_NameSystemFont.Get(), m_Ban->m_Username);
}

void KeloTwitchMuteSlot::Created() {
    Connect(*m_RemoveButton, this, &KeloTwitchMuteSlot::OnRemoveButton);
}

void KeloTwitchMuteSlot::OnRemoveButton() {
    // The ban is looked up by the owner's id, not by the name shown in the row.
    KeloTwitchBans::UnBanPlayer(m_Ban->m_OwnerId);
}
