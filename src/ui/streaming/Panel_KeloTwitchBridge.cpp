/*
 * Presents one suggestion and carries out what the streamer decides about it. ViewSuggestion must
 * come first, since it sets m_Suggestion, which the button handlers use without a check;
 * Panel_KeloTwitchMain opens the window some frames later. Skipping, discarding and banning all
 * end in ViewNextOrClose, which goes on to the next suggestion or closes the window. Loading
 * depends on the game's state: a running simulation has to be left first, otherwise the bridge is
 * replaced on the spot.
 */
#include "ui/streaming/Panel_KeloTwitchBridge.h"

#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Profile.h"
#include "saves/slots/BridgePreviewMaker.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "ui/streaming/slots/KeloTwitchHistorySlot.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_KeloTwitchBridge, Window, m_UserName, m_UserNameSystemFont, m_BridgeCostText,
                  m_BuildPreviewImage, m_NextSuggestion, m_PrevSuggestion, m_LoadBridgeButton,
                  m_SkipSuggestionButton, m_DiscardSuggestionButton, m_MuteButton, m_CloseButton)

void Panel_KeloTwitchBridge::Created() {
    Connect(*m_NextSuggestion, this, &Panel_KeloTwitchBridge::OnNextSuggestion);
    Connect(*m_PrevSuggestion, this, &Panel_KeloTwitchBridge::OnPrevSuggestion);
    Connect(*m_LoadBridgeButton, this, &Panel_KeloTwitchBridge::OnLoadBridge);
    Connect(*m_SkipSuggestionButton, this, &Panel_KeloTwitchBridge::OnSkipSuggestion);
    Connect(*m_DiscardSuggestionButton, this, &Panel_KeloTwitchBridge::OnDiscardSuggestion);
    Connect(*m_MuteButton, this, &Panel_KeloTwitchBridge::OnBanPlayer);
    Connect(*m_CloseButton, this, &Panel_KeloTwitchBridge::Close);
}

void Panel_KeloTwitchBridge::Opened() {
    UpdateButtons();
    GameUI::DuckScreenForPanel();
}

void Panel_KeloTwitchBridge::Closed() {
    GameUI::UnDuckScreenForPanel();
}

void Panel_KeloTwitchBridge::Update() {
    const bool readsKeys = !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
    if (readsKeys && engine::Input::WentDown(engine::KeyCode::Escape)) Close();
    // The suggestion becomes viewed here and not in ViewSuggestion, so one that is still waiting
    // for its picture stays unviewed until the window is really open.
    if (m_Suggestion && !m_Suggestion->HasBeenViewed()) {
        m_Suggestion->SetStatus(KeloTwitchSuggestionStatus::VIEWED);
        KeloTwitchSuggestions::UpdateSuggestionPositionInList(m_Suggestion);
    }
    // Comes after the change of position above, because the neighbours that decide which arrows
    // are shown may be different now.
    UpdateButtons();
}

void Panel_KeloTwitchBridge::UpdateButtons() const {
    SetShown(*m_DiscardSuggestionButton, !KeloTwitchAutoPlay::m_Running);
    SetShown(*m_PrevSuggestion, KeloTwitchSuggestions::GetPrevSuggestion(m_Suggestion) != nullptr);
    SetShown(*m_NextSuggestion, KeloTwitchSuggestions::GetNextSuggestion(m_Suggestion) != nullptr);
}

void Panel_KeloTwitchBridge::ViewSuggestion(SuggestionPtr suggestion) {
    m_Suggestion = std::move(suggestion);
    GameUI::SetAndEnableText(*m_UserName, m_UserNameSystemFont, m_Suggestion->m_Username);
    // A bridge without joints gets no picture, so the previous one has to be hidden.
    m_BuildPreviewImage->m_Color.a = 0.0f;
    BridgePreviewMaker::GeneratePreview(m_Suggestion->m_BridgeSaveData, m_BuildPreviewImage);

    // m_BridgeCost belongs to BridgePreviewMaker and not to the suggestion, so it is read right
    // after the preview of this bridge was requested.
    const int cost = engine::RoundToInt(BridgePreviewMaker::m_BridgeCost);
    // The rounded cost is compared, as that is the number on display: 9999.6 is shown as 10000 and
    // fits a budget of 10000. The unlimited budget is a special value and needs its own test.
    const bool fits = Budget::m_CashBudget >= cost || Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET;
    m_BridgeCostText->SetText(Utils::FormatCash(cost));
    m_BridgeCostText->m_Color = fits ? GameUI::BudgetTextGreen() : GameUI::BudgetTextRed();
}

void Panel_KeloTwitchBridge::Close() {
    Object().SetActive(false);
    InterfaceAudio::Play("ui_menu_cancel");
}

// Without a neighbour the current suggestion stays and no sound is played.
void Panel_KeloTwitchBridge::StepTo(SuggestionPtr neighbour, const std::string& sound) {
    if (!neighbour) return;
    ViewSuggestion(std::move(neighbour));
    InterfaceAudio::Play(sound);
}

void Panel_KeloTwitchBridge::ViewNextOrClose(SuggestionPtr next) {
    if (next)
        StepTo(std::move(next), "ui_menu_select");
    else
        Close();
}

void Panel_KeloTwitchBridge::OnNextSuggestion() {
    StepTo(KeloTwitchSuggestions::GetNextSuggestion(m_Suggestion), "ui_nextLevel");
}

void Panel_KeloTwitchBridge::OnPrevSuggestion() {
    StepTo(KeloTwitchSuggestions::GetPrevSuggestion(m_Suggestion), "ui_previousLevel");
}

void Panel_KeloTwitchBridge::OnSkipSuggestion() {
    ViewNextOrClose(KeloTwitchSuggestions::GetNextSuggestion(m_Suggestion));
}

// The suggestion and its row may have been removed while the window was open.
void Panel_KeloTwitchBridge::OnDiscardSuggestion() {
    // The neighbour is looked up before the deletion, while the current suggestion still has a
    // place in the list from which to search.
    SuggestionPtr next = KeloTwitchSuggestions::GetNextSuggestion(m_Suggestion);
    // A null m_Slot means that the row is already gone, so there is nothing to delete, but the
    // window still moves on.
    if (m_Suggestion->m_Slot) KeloTwitchSuggestions::Delete(m_Suggestion);
    ViewNextOrClose(std::move(next));
}

// The ban comes first, so that the next suggestion isn't one of the same viewer.
void Panel_KeloTwitchBridge::OnBanPlayer() {
    KeloTwitchBans::BanPlayer(m_Suggestion->m_Username, m_Suggestion->m_OwnerId);
    OnSkipSuggestion();
    Profile::Save();
}

void Panel_KeloTwitchBridge::OnLoadBridge() {
    // During a simulation the suggestion is only handed over here; the build state picks it up on
    // entry. It must therefore be set before OnExitSim starts the change of state, and autoplay is
    // turned off before the streamer takes over.
    if (GameStateManager::GetState() == GameState::SIM) {
        if (KeloTwitchAutoPlay::m_Running) KeloTwitchAutoPlay::TurnOff();
        GameStateBuild::m_LoadSuggestionOnEnter = m_Suggestion;
        GameUI::m_Instance->m_TopBar->OnExitSim();
    } else {
        // Has to precede LoadSuggestion, which puts the suggestion in place of the bridge that is
        // to be saved.
        MaybeAutoSaveCurrentBridge();
        KeloTwitch::LoadSuggestion(m_Suggestion);
    }
    Close();
}

// Creates no save if the bridge on screen is a loaded suggestion, or if it equals the newest save.
void Panel_KeloTwitchBridge::MaybeAutoSaveCurrentBridge() {
    if (KeloTwitch::IsLoadedSuggestionOnScreen()) return;
    BridgeSaveData bridge = BridgeSave::Serialize();
    const std::string hash = Utils::MD5HashFor(bridge.SerializeBinary());
    const auto* newest = GameUI::m_Instance->m_KeloTwitchMain->m_HistoryPanel->GetMostRecentSaveSlot();
    // Only the newest save is compared. Loading several suggestions from the same bridge thus
    // gives one entry, while a bridge that matches an older entry is saved again.
    if (newest && newest->m_AutoSave->m_BridgeSaveDataHash == hash) return;
    // Makes room before the new save is added, so that a full history stays at MAX_SAVES.
    if (KeloTwitchAutoSaves::m_Saves.size() >= KeloTwitchAutoSaves::MAX_SAVES)
        KeloTwitchAutoSaves::RemoveOldestAutoSave();
    KeloTwitchAutoSaves::Create(std::move(bridge));
}
