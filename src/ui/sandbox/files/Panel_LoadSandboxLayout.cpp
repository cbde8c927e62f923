/*
 * Lists the player's levels on two tabs and loads the chosen one into the editor. OnTab drives the
 * filling: it stores the tab, destroys the old rows, adds new ones and ends in Sort, which also
 * sets the selection. The rows of the workshop tab come later, when the list download ends, and
 * are then sorted again. Both tabs load through ConfirmAndLoad, which may have to wait for the
 * player's answer, so the chosen row is kept in a field until then. Update derives the buttons and
 * hints from this state.
 */
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "level/Blueprint.h"
#include "level/Sandbox.h"
#include "online/client/TnManager.h"
#include "progress/Profile.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/widgets/Panel_TabButton.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LoadSandboxLayout, LayoutSlotDialog, m_LocalTabButton, m_WorkshopTabButton,
                  m_LoadButton, m_SortByDateToggle, m_SortByDateTogglePointerEvents, m_ErrorMessage,
                  m_WorkshopHint, m_PlayHint, m_WaitAnimation)

void Panel_LoadSandboxLayout::Created() {
    LayoutSlotDialog::Created();
    m_LocalTabButton->m_Button->m_OnClick.Add(this, [this] { OnTab(SandboxLayoutTab::LOCAL); });
    m_WorkshopTabButton->m_Button->m_OnClick.Add(this, [this] { OnTab(SandboxLayoutTab::WORKSHOP); });
    Connect(*m_LoadButton, this, &Panel_LoadSandboxLayout::Confirm);
    // A click rather than a new value, because Opened sets the toggle, too.
    m_SortByDateTogglePointerEvents->RegisterOnClickedDelegate([this] { OnSortByDateToggle(); });
}

void Panel_LoadSandboxLayout::Opened() {
    // A level download started before the dialog was closed may still finish now. Its callback
    // compares its level with this field, so null makes it do nothing.
    m_DownloadingLevel = nullptr;
    // Show the tab that was used last, but not the workshop's without a sign-in: its list would be empty.
    OnTab(TnManager::IsSignedIn() ? m_CurrentTab : SandboxLayoutTab::LOCAL);
    m_SortByDateToggle->SetOn(Profile::m_SortSandboxLayoutsByDate);
    RefreshWidgets();
    Show();
}

void Panel_LoadSandboxLayout::Update() {
    ProcessInput();
    RefreshWidgets();
}

void Panel_LoadSandboxLayout::RefreshWidgets() {
    const bool isLocal = m_CurrentTab == SandboxLayoutTab::LOCAL;
    // The list download goes on while the player looks at the local tab, so the flag alone isn't
    // enough to show the animation.
    const bool isWaiting = m_Downloading && !isLocal;
    m_WaitAnimation->SetActive(isWaiting);
    SetShown(*m_ErrorMessage, m_FileLoader->NumSlots() == 0 && !isWaiting);
    // Reads back what the line above has just set, so the two must stay in this order.
    SetShown(*m_WorkshopHint, IsShown(*m_ErrorMessage) && !isLocal);
    m_ErrorMessage->SetKey(isLocal ? "UI_NO_SANDBOX_LEVELS" : "UI_NO_UPLOADED_LEVELS");
    const FileSlot* slot = GetSelectedSlot();
    m_PlayHint->SetText(m_RecoveryCopies.contains(slot)
                            ? Localize::Get("UI_UNSAVED_LEVEL_HINT")
                            : Localize::Get("UI_LOAD_LAYOUT_HINT", "<sprite name=\"delete\">"));
    SetShown(*m_DeleteButton, isLocal);
    m_DeleteButton->m_IsInteractable = m_LoadButton->m_IsInteractable = slot != nullptr;
}

void Panel_LoadSandboxLayout::OnTab(SandboxLayoutTab tab) {
    SelectTab(tab);
    PopulateSlots(tab);
}

void Panel_LoadSandboxLayout::SelectTab(SandboxLayoutTab tab) {
    if (tab != SandboxLayoutTab::LOCAL && tab != SandboxLayoutTab::WORKSHOP)
        return engine::LogWarning("Unrecognized tab in SelecTab: " + engine::NameOf(tab));
    // Keeps its value while the dialog is closed, so Opened can return to this tab. The list
    // download reads it, too, and requests no further pages once the player has left the workshop
    // tab.
    m_CurrentTab = tab;
    m_LocalTabButton->SetSelected(tab == SandboxLayoutTab::LOCAL);
    m_WorkshopTabButton->SetSelected(tab == SandboxLayoutTab::WORKSHOP);
}

void Panel_LoadSandboxLayout::PopulateSlots(SandboxLayoutTab tab) {
    m_FileLoader->DestroySlots();
    // The keys of both containers point to the rows just destroyed, and a new row could get the
    // same address.
    m_SlotDict.clear();
    m_RecoveryCopies.clear();
    // If a list download is still running, the workshop tab stays empty here and
    // DisplayDownloadedItems fills it at the end.
    if (tab == SandboxLayoutTab::LOCAL)
        PopulateLocalSlots();
    else if (!m_Downloading)
        PopulateWorkshopSlots();
    Sort();
}

void Panel_LoadSandboxLayout::PopulateLocalSlots() {
    SandboxLayout::RefreshSlotMetaData();
    AddLayoutSlots(SandboxLayout::m_SlotMetaData);
    for (const FileSlot* slot : m_FileLoader->m_Slots)
        if (RecoveryCopy::IsCopy(slot->m_DisplayName->Text())) m_RecoveryCopies.insert(slot);
}

void Panel_LoadSandboxLayout::Sort() {
    Profile::m_SortSandboxLayoutsByDate ? m_FileLoader->SortByDate() : m_FileLoader->SortAlphabetically();
    // Only the local tab fills m_RecoveryCopies, so on the workshop tab this is null and the first
    // row is selected.
    FileSlot* latest =
        m_RecoveryCopies.empty() ? nullptr : m_FileLoader->FindSlotByDisplayName(RecoveryCopy::FindLevel());
    latest ? SelectSlot(latest) : SelectFirstSlot();
}

void Panel_LoadSandboxLayout::OnSortByDateToggle() {
    InterfaceAudio::Play("ui_settings_toggle");
    // Sort reads the profile, not the toggle, so the profile has to change first.
    Profile::m_SortSandboxLayoutsByDate = m_SortByDateToggle->IsOn();
    Profile::Save();
    Sort();
}

void Panel_LoadSandboxLayout::Confirm() {
    FileSlot* selected = GetSelectedSlot();
    if (!selected) return;
    m_CurrentTab == SandboxLayoutTab::WORKSHOP ? WorkshopSlotClickedCallback(*selected) : OnLoad();
    Blueprint::ManualUpdate();  // outlines the new objects even if the camera is moving
}

void Panel_LoadSandboxLayout::ConfirmAndLoad(const std::function<void()>& load) {
    GameUI::CloseSandboxDropdownPanels();  // open panels would apply this level's values to the next one
    InterfaceAudio::Play(Sandbox::m_UnsavedChanges ? "ui_window_open" : "ui_menu_select");
    // Without unsaved changes, load runs before this method returns; otherwise the popup gets it
    // for when the player agrees.
    if (!Sandbox::m_UnsavedChanges) return load();
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"), load);
}

void Panel_LoadSandboxLayout::OnLoad() {
    m_SlotToLoadLocal = GetSelectedSlot();
    if (m_SlotToLoadLocal) ConfirmAndLoad([this] { LocalSlotLoad(); });
}

void Panel_LoadSandboxLayout::LocalSlotLoad() {
    // Emptied at once, so that one confirmation loads one level and a repeated call ends at the
    // check below.
    const FileSlot* slot = std::exchange(m_SlotToLoadLocal, nullptr);
    if (!slot) return;
    Sandbox::LoadLayout(slot->m_FileName, slot->m_DisplayName->Text());
    SetShown(*GameUI::m_Instance->m_LevelInfoLite, false);
    m_Animator->SetBool("visible", false);  // unlike Close, without a sound
}
