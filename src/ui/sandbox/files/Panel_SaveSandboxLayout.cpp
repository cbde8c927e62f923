/*
 * Saves the open level under a new name or over an existing level. Opened rebuilds the rows: row 0
 * stands for a new file and the rest are the saved levels, and both OnSave and Update rely on that
 * index. Row 0 leads through a text popup to SaveNew, any other row to AskToOverwrite; SaveNew
 * joins that second path if the name is taken. The row to overwrite waits in m_SlotToSave until
 * the player confirms.
 */
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Guid.h"
#include "engine/platform/Input.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "level/Sandbox.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopupInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SaveSandboxLayout, LayoutSlotDialog, m_SaveButton, m_KeyHint)

void Panel_SaveSandboxLayout::Created() {
    LayoutSlotDialog::Created();
    Connect(*m_SaveButton, this, &Panel_SaveSandboxLayout::OnSave);
}

void Panel_SaveSandboxLayout::Opened() {
    SandboxLayout::RefreshSlotMetaData();
    PopulateSlots();
    SelectSlot(SlotOfOpenLevel());
    RefreshKeyHint();
    Show();
}

void Panel_SaveSandboxLayout::Update() {
    ProcessInput();
    m_DeleteButton->m_IsInteractable = m_SelectedSlotIndex > 0;  // the first row has no file
}

void Panel_SaveSandboxLayout::PopulateSlots() {
    m_FileLoader->DestroySlots();
    AddLayoutSlots(SaveSlotMetaData::GetSandboxSaveSlotFileInfos());
    // Sorted before the row for a new file is added, or that row would end up among the levels.
    m_FileLoader->SortAlphabetically();

    const std::string name = "[" + Localize::Get("UI_NEW_SANDBOX_LAYOUT") + "]";
    m_FileLoader->AddSlot(
        name, 0, name, [this](FileSlot& slot) { SlotClickedCallback(slot); },
        [this](FileSlot& slot, bool hover) { SlotHoverCallback(slot, hover); });
    auto& rows = m_FileLoader->m_Slots;
    // The row just added is the last one. This moves it to the front and keeps the order of the
    // others: A, B, [new] becomes [new], A, B.
    std::rotate(rows.begin(), rows.end() - 1, rows.end());
    m_FileLoader->MatchLayoutWithSlots();
}

FileSlot* Panel_SaveSandboxLayout::SlotOfOpenLevel() const {
    // PopulateSlots adds the first row even if there are no saved levels, so begin() + 1 below is
    // valid.
    const auto& rows = m_FileLoader->m_Slots;
    const std::string open = RecoveryCopy::OriginalName(Sandbox::GetCurrentLayoutName());
    const auto isOpen = [&](const auto& row) { return row->m_DisplayName->Text() == open; };
    // Skip the first row, which stands for a new file: the open level may have the same name as that row.
    const auto found = std::find_if(rows.begin() + 1, rows.end(), isOpen);
    return found == rows.end() ? m_FileLoader->GetFirstSlot() : found->Get();
}

void Panel_SaveSandboxLayout::RefreshKeyHint() {
    const Binding* binding = Bindings::GetBinding(BindingType::QUICKSAVE);
    const std::string key = binding ? binding->GetTooltipBindingString() : "";
    SetShown(*m_KeyHint, !key.empty() && !engine::Input::IsFinger());
    m_KeyHint->SetText(Localize::Get("UI_QUICK_SAVE_HINT", key));
}

void Panel_SaveSandboxLayout::OnSave() {
    FileSlot* selected = GetSelectedSlot();
    if (!selected) return;
    if (m_SelectedSlotIndex == 0) {
        PopupInputField::Display(Localize::Get("UI_INPUTFIELD_SANDBOX_LAYOUT_NAME"), "",
                                 [this](const std::string& name) { SaveNew(name); });
        GameUI::m_Instance->m_PopUpInputField->m_FilterInputForFilenames = true;
    } else {
        AskToOverwrite(*selected);
    }
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_SaveSandboxLayout::SaveNew(const std::string& displayName) {
    // Serves only for the comparison below: names that give the same path count as the same level,
    // even if they are spelled differently.
    const std::string file = SandboxLayout::GetLocalPath(displayName);
    // The row for a new file has no file name with this extension.
    for (FileSlot* slot : m_FileLoader->m_Slots)
        if (slot->m_FileName.ends_with(SandboxLayout::SAVE_EXTENSION) &&
            SandboxLayout::GetLocalPath(slot->m_DisplayName->Text()) == file)
            return AskToOverwrite(*slot);
    // The file is named by a new GUID, not by what the player typed, so the typed name is passed
    // along separately.
    Sandbox::Save(engine::NewGuid() + SandboxLayout::SAVE_EXTENSION, displayName);
    Object().SetActive(false);
}

void Panel_SaveSandboxLayout::AskToOverwrite(FileSlot& slot) {
    m_SlotToSave = &slot;
    // Markup in a level's name is escaped, so that the popup shows it as plain text.
    PopUpMessage::AskBeforeLoss(
        Localize::Get("POPUP_OVERWRITE_SLOT", engine::EscapeMarkup(slot.m_DisplayName->Text())),
        [this] { SaveAfterConfirmation(); });
}

void Panel_SaveSandboxLayout::SaveAfterConfirmation() {
    const FileSlot* slot = std::exchange(m_SlotToSave, nullptr);
    if (!slot) return;
    // Keeps the file and display name of the row. If the player came from SaveNew, the spelling
    // typed there is dropped.
    Sandbox::Save(slot->m_FileName, slot->m_DisplayName->Text());
    Object().SetActive(false);
}
