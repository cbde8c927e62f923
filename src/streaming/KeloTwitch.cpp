#include "streaming/KeloTwitch.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/GameStateManager.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/build/GameUI.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"

namespace {

KeloTwitchSuggestion* LoadedSuggestionWith(const std::string& bridgeHash) {
    KeloTwitchSuggestion* loaded = KeloTwitch::m_LastLoadedSuggestion.get();
    return loaded && loaded->m_BridgeHash == bridgeHash ? loaded : nullptr;
}

}  // namespace

void KeloTwitch::LoadCachedKey() {
    const std::string path = GetCachedKeyPathAndFilename();
    if (!Utils::FileExists(path)) return;
    if (const auto key = engine::ReadTextFile(path))
        AuthorizeWithKey(std::string(Utils::Trim(*key)));
    else
        engine::LogWarning("LoadCachedKey caught exception: the file can't be read");
}

void KeloTwitch::DeleteCachedToken() {
    Utils::DeleteFile(GetCachedKeyPathAndFilename());
}

std::string KeloTwitch::GetCachedKeyPathAndFilename() {
    return engine::PersistentPath(CACHED_TOKEN_FILENAME);
}

void KeloTwitch::AuthorizeWithKey(std::string key) {
    m_Authorized = true;
    m_Key = std::move(key);
}

void KeloTwitch::DeAuthorize() {
    m_Authorized = false;
    m_Key.clear();
}

bool KeloTwitch::GameModeAllowsKeloTwitch() {
    const GameState state = GameStateManager::GetState();
    return state == GameState::BUILD || state == GameState::SANDBOX || state == GameState::SIM;
}

void KeloTwitch::OnLayoutLoaded() {
    KeloTwitchAutoSaves::DeleteAll();
    if (GameUI::m_Instance) GameUI::m_Instance->m_KeloTwitchMain->OnLayoutLoaded();
}

bool KeloTwitch::SessionIsActiveWithUnviewedSuggestions() {
    return m_StreamStarted && KeloTwitchSuggestions::GetNumberOfUnseenNotifications() > 0;
}

void KeloTwitch::ConfirmLeaveLevel(std::function<void()> okDelegate) {
    if (Profile::m_NeverShowAgain.contains(PopUpWarningCategory::UNSEEN_NOTIFICATIONS)) return okDelegate();
    PopUpMessage::Display(Localize::Get("POPUP_KELOTWITCH_CONFIRM"), std::move(okDelegate));
}

bool KeloTwitch::BridgeForSimulationMatchesLastSuggestion() {
    return LoadedSuggestionWith(m_BridgeHashForSimulation) != nullptr;
}

void KeloTwitch::MarkLastLoadedSuggestionAsSimulated(const std::string& currentBridgeHash) {
    KeloTwitchSuggestion* suggestion = LoadedSuggestionWith(currentBridgeHash);
    if (suggestion && suggestion->m_Status < KeloTwitchSuggestionStatus::SIMULATED)
        suggestion->m_Status = KeloTwitchSuggestionStatus::SIMULATED;
}

bool KeloTwitch::SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus status,
                                                  const std::string& currentBridgeHash) {
    KeloTwitchSuggestion* suggestion = LoadedSuggestionWith(currentBridgeHash);
    if (!suggestion) return false;
    suggestion->m_Status = status;
    if (status != KeloTwitchSuggestionStatus::PASSED) return false;
    AcceptSubmission(suggestion->m_FileId);
    return true;
}
