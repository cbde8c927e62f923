/*
 * Lists the level's saved bridges and replaces the current bridge by the chosen one. Opened reads
 * the metadata, builds the rows, sorts them and only then selects the first, since sorting changes
 * which row that is. OnLoad asks first if the current bridge would be lost, then LoadSelectedSlot
 * reads the slot from the disk or the cloud. A slot that was read, from either source, goes to
 * OnLoadSlotComplete, which builds the bridge and applies its budget settings.
 */
#include "ui/build/dialogs/Panel_LoadBridge.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/FileErrors.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "progress/Profile.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LoadBridge, BridgeSlotDialog, m_NoSavesText, m_LoadButton, m_LoadAutoSaveToggle,
                  m_SortByDateToggle, m_LoadAutoSaveTogglePointerEvents, m_SortByDateTogglePointerEvents)

void Panel_LoadBridge::Created() {
    BridgeSlotDialog::Created();
    Connect(*m_LoadButton, this, &Panel_LoadBridge::OnLoad);
    // The handlers react to clicks and not to changes of the value, so SetOn in Opened neither
    // plays the sound nor saves the profile.
    m_LoadAutoSaveTogglePointerEvents->RegisterOnClickedDelegate([this] { OnLoadAutoSaveToggle(); });
    m_SortByDateTogglePointerEvents->RegisterOnClickedDelegate([this] { OnSortByDateToggle(); });
}

void Panel_LoadBridge::Opened() {
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    // Stored because Update compares it with the selected row in every frame, and
    // GetLossQuestionKey with the rows it checks.
    m_AutoSaveFilename = BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::AUTOSAVE);
    BridgeSaveSlots::RefreshSlotsMetaData(directory);
    PopulateSlots();
    Sort();
    SelectFirstSlot();
    m_LoadAutoSaveToggle->SetOn(Profile::m_AutomatiallyLoadAutoSave);
    m_SortByDateToggle->SetOn(Profile::m_SortBridgeSavesByDate);
    m_NoSavesText->Object().SetActive(m_FileLoader->NumSlots() == 0);
    Show();
}

void Panel_LoadBridge::Update() {
    ProcessInput();
    const FileSlot* selected = GetSelectedSlot();
    // Repeated here because deleting slots can empty the list while the dialog is open.
    m_NoSavesText->Object().SetActive(m_FileLoader->NumSlots() == 0);
    // Hidden while the autosave is selected. Without a selection the button stays visible, but the
    // next line disables it.
    m_DeleteButton->Object().SetActive(!selected || selected->m_FileName != m_AutoSaveFilename);
    m_DeleteButton->m_IsInteractable = m_LoadButton->m_IsInteractable = selected != nullptr;
}

void Panel_LoadBridge::PopulateSlots() {
    m_FileLoader->DestroySlots();
    for (const auto& [filename, slot] : BridgeSaveSlots::m_SlotMetaData) AddFileSlot(slot);
}

// Returns the rows in the order of the list below, autosave first, wherever they stand in the file
// loader. A reserved slot without a row is skipped.
std::vector<FileSlot*> Panel_LoadBridge::GetReservedSlots() const {
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    std::vector<FileSlot*> rows;
    for (ReservedSlot slot : {ReservedSlot::AUTOSAVE, ReservedSlot::BUDGET, ReservedSlot::BUDGET_PERFECTION})
        if (FileSlot* row =
                m_FileLoader->FindSlotByFilename(BridgeSaveSlots::GetReservedSlotFilename(directory, slot)))
            rows.push_back(row);
    return rows;
}

// Takes the reserved rows out, sorts the others and puts the reserved ones back in front. For
// example, the rows Arch, autosave, Beam become autosave, Arch, Beam when sorted by name.
void Panel_LoadBridge::Sort() {
    // Must be collected before the rows are erased from the list, as they are put back from here.
    const std::vector<FileSlot*> reserved = GetReservedSlots();
    auto& rows = m_FileLoader->m_Slots;
    for (FileSlot* row : reserved) std::erase(rows, row);
    if (Profile::m_SortBridgeSavesByDate)
        m_FileLoader->SortByDate();
    else
        m_FileLoader->SortAlphabetically();
    rows.insert(rows.begin(), reserved.begin(), reserved.end());
    // So far just the list has changed; this brings the rows on the screen into the same order.
    m_FileLoader->MatchLayoutWithSlots();
}

void Panel_LoadBridge::ForceReservedSlotsToTop() {
    size_t index = 0;
    // The index grows only for rows that exist, so a missing reserved slot leaves no gap: two rows
    // get 0 and 1.
    for (FileSlot* row : GetReservedSlots()) row->Object().SetSiblingIndex(index++);
}

void Panel_LoadBridge::OnLoad() {
    if (!GetSelectedSlot()) return;
    const char* questionKey = GetLossQuestionKey();
    if (!questionKey) return LoadSelectedSlot();
    InterfaceAudio::Play("ui_window_open");
    PopUpMessage::AskBeforeLoss(Localize::Get(questionKey), [this] { LoadSelectedSlot(); });
}

// The text key of the question to ask, or null if the bridge is safe in a slot. The autosave isn't safe,
// because the next run overwrites it, but if it is loaded itself, nothing is lost.
const char* Panel_LoadBridge::GetLossQuestionKey() const {
    // An empty building site has nothing to lose.
    if (BridgeEdges::GetNumActiveEdges() == 0) return nullptr;
    // The current bridge is compared byte by byte with those in the slots. A match in a lasting
    // slot, or in the selected one, settles the matter with null. A match in an autosave that
    // isn't selected changes only the question, and the search goes on, because a later row may
    // hold the same bridge in a lasting slot.
    const engine::Bytes bridge = BridgeSave::SerializeBinary();
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    const char* questionKey = "POPUP_LOAD_BRIDGE_LOSS";
    for (const FileSlot* row : m_FileLoader->m_Slots) {
        const auto slot = BridgeSaveSlots::LoadSlot(directory, row->m_FileName);
        // A slot that can't be read doesn't prove that the bridge is saved, so it counts as no
        // match.
        if (!slot || slot->m_Bridge != bridge) continue;
        if (row->m_FileName != m_AutoSaveFilename || row == GetSelectedSlot()) return nullptr;
        questionKey = "POPUP_LOAD_BRIDGE_AUTOSAVE_LOSS";
    }
    return questionKey;
}

void Panel_LoadBridge::LoadSelectedSlot() {
    const FileSlot* selected = GetSelectedSlot();
    // Tested again after OnLoad, because this can run later, from the answer to the question, when
    // the selection may have changed.
    if (!selected) return;
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    if (BridgeSaveSlots::IsNewerInCloud(directory, selected->m_FileName)) {
        GameUI::m_Instance->m_Status->Open(Localize::Get("UI_LOADING_BRIDGE_FROM_CLOUD"));
        // The player can't close the status dialog. So close it, too, when another request replaces this one
        // and no answer comes.
        BridgeSaveSlots::LoadSlotFromCloudAsync(selected->m_FileName, OnLoadSlotComplete,
                                                [] { OnLoadSlotComplete(nullptr); });
    } else {
        BridgeSaveSlotData slot;
        // The result carries the reason of a failure into the warning.
        const engine::FileResult result = BridgeSaveSlots::LoadSlot(directory, selected->m_FileName, slot);
        if (result)
            OnLoadSlotComplete(&slot);
        else
            PopUpWarning::Display(FileErrors::DescribeFailedOpen(selected->m_DisplayName->Text(), result));
    }
    // Closes the dialog on both paths, even if the cloud hasn't answered yet. OnLoadSlotComplete
    // is static, so the late answer doesn't need the dialog.
    Object().SetActive(false);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_LoadBridge::OnLoadSlotComplete(const BridgeSaveSlotData* bridgeSlot) {
    // Comes before the null test, because a replaced cloud request passes null and the status
    // dialog has to go in that case too.
    GameUI::m_Instance->m_Status->Close();
    if (!bridgeSlot) return;
    if (!Bridge::ClearAndLoadBinary(bridgeSlot->m_Bridge))
        return PopUpWarning::Display(
            FileErrors::DescribeFailedOpen(bridgeSlot->m_DisplayName, FileErrors::Damaged));
    // Reached only with a bridge that has loaded, so a damaged slot doesn't change the budget
    // settings.
    Budget::MaybeApplyForcedBudgets(bridgeSlot->m_UsingUnlimitedBudget,
                                    bridgeSlot->m_UsingUnlimitedMaterials);
    if (ShouldShowPhysicsEngineWarning(*bridgeSlot))
        PopUpWarning::Display(Localize::Get("POPUP_PHYSICS_ENGINE_WARNING"),
                              PopUpWarningCategory::OLDER_PHYSICS_ENGINE);
}

bool Panel_LoadBridge::ShouldShowPhysicsEngineWarning(const BridgeSaveSlotData& bridgeSlot) {
    // Slots up to version 1 are never compared. From version 2 on, a physics version of 3 brings
    // the warning if the game is at 4, but not if it is at 3.
    const bool hasPhysicsVersion = bridgeSlot.m_Version > 1;
    return hasPhysicsVersion && bridgeSlot.m_PhysicsVersion < GameManager::GetPhysicsEngineVersion() &&
           !Profile::m_NeverShowAgain.contains(PopUpWarningCategory::OLDER_PHYSICS_ENGINE);
}

void Panel_LoadBridge::OnLoadAutoSaveToggle() {
    InterfaceAudio::Play("ui_settings_toggle");
    Profile::m_AutomatiallyLoadAutoSave = m_LoadAutoSaveToggle->IsOn();
    Profile::Save();
}

void Panel_LoadBridge::OnSortByDateToggle() {
    InterfaceAudio::Play("ui_settings_toggle");
    Profile::m_SortBridgeSavesByDate = m_SortByDateToggle->IsOn();
    Profile::Save();
    Sort();
    // The sorting may have put another row in the selected place, so the selection starts again at
    // the top.
    SelectFirstSlot();
}
