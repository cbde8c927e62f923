/*
 * Builds the tabs and rows of the campaign menu and moves the selection through them. SelectTab is
 * the centre: it sets m_CurrentTab, rebuilds the rows from that tab's levels and selects the first
 * one, and SelectSlot then fills in the details. m_SlotLevels links each row to its level and is
 * valid only until the rows are next rebuilt. Challenge mode changes which levels a tab offers and
 * which worlds are locked.
 */
#include "ui/menus/campaign/Panel_Campaign.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/menus/campaign/Panel_CampaignTabButton.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_Campaign for the tabs of the worlds and the rows of their levels.

void Panel_Campaign::UpdateTabs() {
    const bool hasSecretWorld = GameManager::IsSecretWorldUnlocked() && !GameManager::m_ChallengeModeEnabled;
    for (const auto& tab : m_TabButtons) {
        tab->UpdateIcon();
        tab->UpdateProgress();
    }
    // This has to come before the search below, which counts only tabs that are shown: a hidden
    // secret world must not bring up the note.
    SetShown(*m_TabButtons.back(), hasSecretWorld);
    // Explain the padlocks: the same worlds are open outside the challenge mode.
    m_LockedWorldsNote->SetActive(std::ranges::any_of(
        m_TabButtons, [](const auto& tab) { return IsShown(*tab) && tab->IsWorldLocked(); }));
}

// A world without challenges shows neither the toggle nor the note. With challenges, the toggle
// appears once the mode is unlocked, and until then the note may take its place.
void Panel_Campaign::UpdateChallengesToggleRow() {
    const bool hasChallenges = !m_CurrentTab->World().m_ChallengeLevels.empty();
    const bool areOpen = Campaign::IsChallengeModeUnlocked();
    m_ChallengesToggle->Object().Parent()->SetActive(hasChallenges && areOpen);
    // Before the toggle is available, a text in its place says that there are challenges. It isn't shown
    // before the legend, which explains the marks.
    m_LockedChallengesNote->SetActive(hasChallenges && !areOpen && m_Legend->IsActive());
}

// Keeps the current tab if it is shown, open and has levels in the present mode, which may have
// changed since it was selected. m_CurrentTab must already be set, and there must be at least one
// tab, because the last resort is the first one.
Panel_CampaignTabButton& Panel_Campaign::CurrentOrFirstOpenTab() const {
    const auto isOpen = [](const auto& tab) { return IsShown(*tab) && !tab->IsWorldLocked(); };
    if (isOpen(m_CurrentTab) && m_CurrentTab->GetNumLevels() > 0) return *m_CurrentTab;
    const auto found = std::ranges::find_if(m_TabButtons, isOpen);
    if (found != m_TabButtons.end()) return **found;
    engine::LogWarning("Could not find an unlocked tab");
    return *m_TabButtons.front();
}

void Panel_Campaign::OnTabButtonClicked(Panel_CampaignTabButton& tabButton) {
    // A locked world only gives a beep; the selected tab and its rows stay as they are.
    if (tabButton.IsWorldLocked()) return InterfaceAudio::PlayErrorBeep();
    UpdateTabs();
    SelectTab(tabButton);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Campaign::SelectTab(Panel_CampaignTabButton& tabButton) {
    // This comes first because all the calls below read m_CurrentTab. The rows must also exist
    // before SelectSlot can pick one.
    m_CurrentTab = &tabButton;
    PopulateSlots();
    SelectSlot(0);
    AcvitateTabUI();
    UpdateHeader();
}

void Panel_Campaign::AcvitateTabUI() {
    for (const auto& tab : m_TabButtons) tab == m_CurrentTab ? tab->Select() : tab->UnSelect();
}

void Panel_Campaign::UpdateHeader() {
    const std::string name = Localize::Get(m_CurrentTab->World().m_DisplayNameLocID);
    m_WorldName->SetText(GameManager::m_ChallengeModeEnabled ? Localize::Get("UI_WORLD_CHALLENGES", name)
                                                             : name);
}

void Panel_Campaign::PopulateSlots() {
    m_FileLoader->DestroySlots();
    // The keys are the addresses of the rows just destroyed, so they have to go before new rows
    // are entered.
    m_SlotLevels.clear();
    int number = 0;
    for (CampaignLevel& level : m_CurrentTab->Levels()) {
        // The rows are numbered from 1 in list order, as in "1: " and the name, so the level's own
        // prefix is left out.
        const std::string name =
            std::to_string(++number) + ": " + level.GetLocalizedDisplayNameWithoutPrefix();
        FileSlot& row = *m_FileLoader->AddSlot(level.m_Filename, 0, name,
                                               [this](FileSlot& slot) { SlotClickedCallback(slot); });
        row.SetStatusIcon(Campaign::m_CampaignProgress.GetLevelStatus(level.m_Id));
        // Points into the world's own vector of levels. Adding or removing levels there while the
        // rows exist would leave this pointer dangling.
        m_SlotLevels[&row] = &level;
    }
    // Arrange the rows now, so that SelectSlot can scroll to one of them.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
}

// Selects the next or previous world that has rows to show, starting again at the other end. Skips locked
// worlds, the secret world before it is known, and worlds without challenges.
void Panel_Campaign::SelectAdjacentTab(int step) {
    auto index = static_cast<int>(std::find(m_TabButtons.begin(), m_TabButtons.end(), m_CurrentTab) -
                                  m_TabButtons.begin());
    // The last try comes back to the starting tab, so if no other world qualifies, the current one
    // is selected again from its first row. If none qualifies, nothing changes.
    for (int tries = 0; tries < NumTabs(); tries++) {
        // Adding NumTabs() keeps the left side of % from going negative: with 5 tabs, index 0 and
        // step -1 give 4 % 5 = 4, the last tab.
        index = (index + step + NumTabs()) % NumTabs();
        Panel_CampaignTabButton& tab = *m_TabButtons[static_cast<size_t>(index)];
        const bool isSecret = IsLastTabButtonIndex(index) && !GameManager::IsSecretWorldUnlocked();
        if (!isSecret && !tab.IsWorldLocked() && tab.GetNumLevels() > 0) return SelectTab(tab);
    }
}

// Gives null for a null slot too, since only real rows are entered in the map.
CampaignLevel* Panel_Campaign::GetLevelForSlot(const FileSlot* slot) const {
    const auto found = m_SlotLevels.find(slot);
    return found == m_SlotLevels.end() ? nullptr : found->second;
}

CampaignLevel* Panel_Campaign::GetSelectedLevel() const {
    return GetLevelForSlot(m_SelectedSlot);
}

// Looks through the present rows only. If the id isn't among them, the selection stays as it was.
void Panel_Campaign::SelectLevel(const std::string& levelId) {
    for (const auto& [slot, level] : m_SlotLevels)
        if (level->m_Id == levelId) return SelectSlot(m_FileLoader->GetSlotIndex(slot));
}

// If there is no row at this index, the selection is cleared and its index becomes -1, but the
// details and the picture are left alone. From -1, SelectSlotBelow goes on to row 0.
void Panel_Campaign::SelectSlot(int index) {
    m_SelectedSlot = m_FileLoader->FindSlotByIndex(index);
    m_SelectedSlotIndex = m_SelectedSlot ? index : -1;
    if (!m_SelectedSlot) return;
    m_FileLoader->SelectSlot(m_SelectedSlot);
    m_FileLoader->Object().Get<engine::ScrollView>()->ScrollTo(
        m_SelectedSlot->m_FileSlotButton->GetElement());
    // The level can be dereferenced because PopulateSlots enters every row it adds in
    // m_SlotLevels.
    ShowDetails(*GetSelectedLevel());
    UpdateLevelThumbnail(*GetSelectedLevel());
}

void Panel_Campaign::SelectSlotAbove() {
    const int index = m_SelectedSlotIndex - 1;
    if (index < 0) SelectAdjacentTab(-1);
    // After a change of world, NumSlots() already counts the new rows. SelectTab has chosen the
    // first of them, and this moves on to the last: row 11 if there are 12.
    SelectSlot(index < 0 ? m_FileLoader->NumSlots() - 1 : index);
    InterfaceAudio::Play("ui_menu_select");
}

// Going past the last row needs no SelectSlot here, because SelectTab already selects the first
// row of the next world.
void Panel_Campaign::SelectSlotBelow() {
    const int index = m_SelectedSlotIndex + 1;
    if (index < m_FileLoader->NumSlots())
        SelectSlot(index);
    else
        SelectAdjacentTab(1);
    InterfaceAudio::Play("ui_menu_select");
}
