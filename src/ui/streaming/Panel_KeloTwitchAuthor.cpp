#include "ui/streaming/Panel_KeloTwitchAuthor.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/KeloTwitchSuggestion.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"

FIELDS_OF_DERIVED(Panel_KeloTwitchAuthor, FloatingWindow, m_Author, m_AuthorSystemFont, m_MuteButton)

void Panel_KeloTwitchAuthor::Created() {
    Connect(*m_MuteButton, this, &Panel_KeloTwitchAuthor::OnBanPlayer);
}

void Panel_KeloTwitchAuthor::Enabled() {
    FloatingWindow::Enabled();
    ClampWindowX();
    ShowAuthor();
}

// A run may end during a drag. The window would then count as moving until the next drag, and the camera
// would stay locked.
void Panel_KeloTwitchAuthor::Disabled() {
    ClearWindowMovement();
}

void Panel_KeloTwitchAuthor::Update() {
    ProcessDrag(StaticType(), Profile::m_TwitchAuthorPanelPos);
    if (IsMoving()) MovePanelWithMouse();
    ShowAuthor();
    ClampWindowX();
    ClampWindowY();
}

void Panel_KeloTwitchAuthor::SetCurrentSuggestion(std::shared_ptr<KeloTwitchSuggestion> suggestion) {
    m_CurrentSuggestion = std::move(suggestion);
}

void Panel_KeloTwitchAuthor::ShowAuthor() const {
    if (!m_CurrentSuggestion) return;
    const std::string name = m_CurrentSuggestion->GetDisplayNameWithBits();
    GameUI::SetAndEnableText(*m_Author, m_AuthorSystemFont, Localize::Get("UI_DESIGN_BY") + " " + name);
    m_MuteButton->m_IsInteractable = !m_CurrentSuggestion->IsOwnerMuted();
}

// The window can also be dragged by this button. Releasing it after a drag must not mute anybody.
void Panel_KeloTwitchAuthor::OnBanPlayer() {
    if (!m_CurrentSuggestion || (IsMoving() && PanelMoved())) return;
    KeloTwitchBans::BanPlayer(m_CurrentSuggestion->m_Username, m_CurrentSuggestion->m_OwnerId);
}

// Nothing calls this at present.
bool Panel_KeloTwitchAuthor::CanAdvanceToNextLevel() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN && !Campaign::GetNextLayoutFilename().empty();
}
