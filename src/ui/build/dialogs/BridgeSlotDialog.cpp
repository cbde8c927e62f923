#include "ui/build/dialogs/BridgeSlotDialog.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFormat.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/menus/Panel_FileLoader.h"

FIELDS_OF_DERIVED(BridgeSlotDialog, FileListDialog)

void BridgeSlotDialog::OnDelete() {
    if (FileSlot* slot = GetSelectedSlot()) BridgeSaveSlots::SlotDeleteCallback(*slot);
}

void BridgeSlotDialog::AddFileSlot(const std::string& filename, const std::string& displayName,
                                   int64_t lastWriteTicks) {
    const bool isReserved = BridgeSaveSlots::IsReservedFilename(filename);
    const std::string name =
        isReserved ? BridgeSaveSlots::GetLocalizedSlotNameFromFilename(filename) : displayName;
    FileSlot* slot = m_FileLoader->AddSlot(filename, lastWriteTicks, name,
                                           [this](FileSlot& clicked) { SlotClickedCallback(clicked); });
    if (slot) slot->m_Budget->SetText(Utils::FormatCash(BridgeSaveSlots::GetBudgetFromMetaData(filename)));
}
