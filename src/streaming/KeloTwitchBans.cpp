/*
 * Keeps the muted viewers in step with the stream service, the ban list tab and the viewers'
 * suggestions. BanPlayer and UnBanPlayer call the service and change the game at once, without
 * waiting for the answer. RemoveAllBans does wait, and UnBanAllPlayersComplete lifts the bans only
 * on success. Both ways of lifting end in UnMutePlayer, which shows the suggestions again, removes
 * the row and erases the entry.
 */
#include "streaming/KeloTwitchBans.h"

#include "foundation/Localize.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_Status.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_BanList.h"

namespace {

Panel_KeloTwitchMain_BanList& BanListTab() {
    return *GameUI::m_Instance->m_KeloTwitchMain->m_BanListPanel;
}

}  // namespace

void KeloTwitchBan::Mute() {
    m_Muted = true;
    KeloTwitchSuggestions::HideSuggestionsWithOwnerId(m_OwnerId, true);
}

void KeloTwitchBan::UnMute() {
    m_Muted = false;
    KeloTwitchSuggestions::HideSuggestionsWithOwnerId(m_OwnerId, false);
}

std::shared_ptr<KeloTwitchBan> KeloTwitchBans::Create(const std::string& username, const std::string& ownerId,
                                                      bool muted) {
    // An entry that exists is overwritten in place, so whoever holds its pointer sees the new
    // values.
    std::shared_ptr<KeloTwitchBan>& ban = m_Bans[ownerId];
    if (!ban) ban = std::make_shared<KeloTwitchBan>();
    *ban = {username, ownerId, muted};
    return ban;
}

std::shared_ptr<KeloTwitchBan> KeloTwitchBans::GetBanForOwnerId(const std::string& ownerId) {
    const auto found = m_Bans.find(ownerId);
    return found != m_Bans.end() ? found->second : nullptr;
}

void KeloTwitchBans::BanPlayer(const std::string& username, const std::string& ownerId) {
    // For a viewer who is already listed, the service isn't called again.
    if (!m_Bans.contains(ownerId)) KeloTwitch::BanPlayer(ownerId);
    MutePlayer(username, ownerId);
}

void KeloTwitchBans::MutePlayer(const std::string& username, const std::string& ownerId) {
    if (const auto known = GetBanForOwnerId(ownerId)) return known->Mute();
    const auto ban = Create(username, ownerId, true);
    ban->Mute();
    BanListTab().AddBan(ban);
}

void KeloTwitchBans::UnBanPlayer(const std::string& ownerId) {
    if (!m_Bans.contains(ownerId)) return;
    KeloTwitch::UnBanPlayer(ownerId);
    UnMutePlayer(ownerId);
}

void KeloTwitchBans::UnMutePlayer(const std::string& ownerId) {
    const auto ban = GetBanForOwnerId(ownerId);
    if (!ban) return;
    ban->UnMute();
    BanListTab().RemoveBan(*ban);
    // This must come last: `ownerId` may refer to this entry's own key, as in
    // UnBanAllPlayersComplete, and dangles afterwards.
    m_Bans.erase(ban->m_OwnerId);
}

void KeloTwitchBans::RemoveAllBans() {
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_WORKSHOPUPDATEITEM_UPDATING"));
    KeloTwitch::UnBanAllPlayers(UnBanAllPlayersComplete);
}

void KeloTwitchBans::UnBanAllPlayersComplete(const std::string& errorMessage) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    if (!errorMessage.empty()) return status.Complete(errorMessage);
    // The loop ends only because each call erases the first entry. That needs the key to equal the
    // ban's m_OwnerId, as Create ensures.
    status.Close();
    while (!m_Bans.empty()) UnMutePlayer(m_Bans.begin()->first);
}
