/*
 * Saves the current bridge to a new slot or over an existing one. The first row stands for a new
 * slot; the saves that aren't reserved follow. SaveNew and OnSave first put the target into
 * m_SlotFilename and m_SlotDisplayName, from which Save then takes it. Without such saves, opening
 * skips the list and asks for a name at once.
 */
#include "ui/build/dialogs/Panel_SaveBridge.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Guid.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/FileErrors.h"
#include "foundation/Localize.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/popups/PopupInputField.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SaveBridge, BridgeSlotDialog, m_SaveButton)

namespace {

// OnSave and Update recognize the row for a new slot by this index alone. So PopulateSlots must
// add it first, and the list must not be sorted afterwards.
constexpr int NewSlotRow = 0;

}  // namespace

void Panel_SaveBridge::Created() {
    BridgeSlotDialog::Created();
    Connect(*m_SaveButton, this, &Panel_SaveBridge::OnSave);
}

void Panel_SaveBridge::Opened() {
    BridgeSaveSlots::RefreshSlotsMetaData(BridgeSaveSlots::GetDirectoryForSaveSlot());
    PopulateSlots();
    SelectFirstSlot();
    // The row for a new slot is counted too, so 2 is the smallest number with a bridge to
    // overwrite.
    if (m_FileLoader->NumSlots() > 1) return Show();
    // The only row is the one for a new slot, so don't show the list.
    Object().SetActive(false);
    AskForName();
}

void Panel_SaveBridge::Update() {
    ProcessInput();
    m_DeleteButton->Object().SetActive(m_SelectedSlotIndex != NewSlotRow);
}

void Panel_SaveBridge::PopulateSlots() {
    m_FileLoader->DestroySlots();
    const std::string newSlot = "[" + Localize::Get("UI_NEW_SAVE_SLOT") + "]";
    m_FileLoader->AddSlot(newSlot, 0, newSlot, [this](FileSlot& clicked) { SlotClickedCallback(clicked); });
    for (const auto& [filename, slot] : BridgeSaveSlots::m_SlotMetaData)
        if (!BridgeSaveSlots::IsReservedFilename(filename)) AddFileSlot(slot);
}

void Panel_SaveBridge::OnSave() {
    const FileSlot* selected = GetSelectedSlot();
    if (!selected) return;
    if (m_SelectedSlotIndex == NewSlotRow) {
        AskForName();
    } else {
        m_SlotFilename = selected->m_FileName;
        // Taken from the metadata and not from the row, whose text can include the note about
        // damage that AddFileSlot adds.
        m_SlotDisplayName = BridgeSaveSlots::m_SlotMetaData[m_SlotFilename].m_DisplayName;
        // The file may have disappeared since the list was built; then nothing is overwritten and
        // no question is needed.
        if (BridgeSaveSlots::FilenameExists(m_SlotFilename))
            PopUpMessage::AskBeforeLoss(
                Localize::Get("POPUP_OVERWRITE_SLOT", engine::EscapeMarkup(m_SlotDisplayName)),
                [this] { Save(); });
        else
            Save();
    }
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_SaveBridge::AskForName() {
    PopupInputField::Display(Localize::Get("UI_INPUTFIELD_SAVE_SLOT_NAME"),
                             BridgeSaveSlots::GetDefaultNewSlotName(),
                             [this](const std::string& name) { SaveNew(name); });
}

void Panel_SaveBridge::SaveNew(const std::string& slotName) {
    // The typed name isn't part of the filename, so two slots can share a display name without
    // overwriting each other.
    m_SlotFilename = BridgeSaveSlots::GenerateNewSlotFilename(BridgeSaveSlots::GetDirectoryForSaveSlot(),
                                                              engine::NewGuid());
    m_SlotDisplayName = slotName;
    Save();
}

void Panel_SaveBridge::Save() {
    BridgeSaveSlotData slot = BridgeSaveSlots::Create(m_SlotFilename, m_SlotDisplayName);
    BridgeSaveSlots::StoreCurrentBridge(slot);
    // The callback owns a copy of the name and doesn't use the dialog, because the result can
    // arrive after the dialog has closed or m_SlotDisplayName has changed.
    BridgeSaveSlots::Save(BridgeSaveSlots::GetDirectoryForSaveSlot(), slot)
        .Then([name = m_SlotDisplayName](engine::FileResult result) {
            constexpr float Seconds = 3.0f;
            if (!result) return PopUpWarning::Display(FileErrors::DescribeFailedSave(name, result));
            ScreenMessage::Show(ScreenMessageLocation::TOP_LEFT,
                                Localize::Get("UI_BRIDGE_SAVED", engine::EscapeMarkup(name)), Seconds);
        });
    // Doesn't wait for the result. Success or failure is reported by the callback above.
    Object().SetActive(false);
}
