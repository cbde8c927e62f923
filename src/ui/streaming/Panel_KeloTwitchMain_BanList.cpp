/*
 * Keeps one row for each ban it is told of, newest on top, and takes the row away when that ban
 * ends. The button for lifting all bans asks first, and hands KeloTwitchBans::RemoveAllBans to the
 * pop-up as the action to confirm.
 */
#include "ui/streaming/Panel_KeloTwitchMain_BanList.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "streaming/KeloTwitchBans.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/streaming/slots/KeloTwitchMuteSlot.h"

FIELDS_OF_DERIVED(Panel_KeloTwitchMain_BanList, KeloTwitchListTab, m_UnBanAllButton)

void Panel_KeloTwitchMain_BanList::Created() {
    Connect(*m_UnBanAllButton, this, &Panel_KeloTwitchMain_BanList::OnUnBanAll);
}

void Panel_KeloTwitchMain_BanList::Update() {
    KeloTwitchListTab::Update();
    m_UnBanAllButton->m_IsInteractable = HasRows();
}

void Panel_KeloTwitchMain_BanList::AddBan(const std::shared_ptr<KeloTwitchBan>& ban) {
    AddSlotOnTop<KeloTwitchMuteSlot>().Init(ban);
}

void Panel_KeloTwitchMain_BanList::RemoveBan(const KeloTwitchBan& ban) {
    // Rows are matched by the address of the ban, so an equal copy finds nothing. The loop ends
    // with the discarded row, and thus never goes on over changed children.
    for (engine::SceneObject* row : List().Children())
        if (row->Get<KeloTwitchMuteSlot>()->m_Ban.get() == &ban) return Discard(*row);
}

void Panel_KeloTwitchMain_BanList::OnUnBanAll() {
    PopUpMessage::Display(Localize::Get("CONFIRM_UNMUTE_ALL"), KeloTwitchBans::RemoveAllBans);
}
