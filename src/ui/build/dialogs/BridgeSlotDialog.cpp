/*
 * Turns the metadata of a saved bridge into a row of the file list, and passes the deletion of the
 * selected row on to BridgeSaveSlots.
 */
#include "ui/build/dialogs/BridgeSlotDialog.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/menus/Panel_FileLoader.h"

FIELDS_OF_DERIVED(BridgeSlotDialog, FileListDialog)

void BridgeSlotDialog::OnDelete() {
    if (FileSlot* slot = GetSelectedSlot()) BridgeSaveSlots::SlotDeleteCallback(*slot);
}

void BridgeSlotDialog::AddFileSlot(const SaveSlotMetaData& saved) {
    std::string name = BridgeSaveSlots::IsReservedFilename(saved.m_Filename)
                           ? BridgeSaveSlots::GetLocalizedSlotNameFromFilename(saved.m_Filename)
                           : saved.m_DisplayName;
    // Wraps whichever name was chosen above, so a damaged reserved slot keeps its translated name
    // inside the note.
    if (saved.m_IsDamaged) name = Localize::Get("UI_DAMAGED_BRIDGE", name);
    FileSlot* slot = m_FileLoader->AddSlot(saved.m_Filename, saved.m_LastModifiedTicks, name,
                                           [this](FileSlot& clicked) { SlotClickedCallback(clicked); });
    const bool isCostKnown = saved.m_Budget != BridgeSaveSlots::UNKNOWN_BUDGET;
    // Without a row or a known cost, the budget text isn't touched.
    if (slot && isCostKnown) slot->m_Budget->SetText(Utils::FormatCash(saved.m_Budget));
}
