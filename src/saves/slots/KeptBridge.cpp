/*
 * Keeps a rescue copy of the bridge being built in the level's directory and builds it again when
 * the level is reopened. Writing and dropping both set m_Safe to the current bridge, so the next
 * write has something to do only after a change. Reopening gives way to an autosave that is newer,
 * whether it is local or in the cloud.
 */
#include "saves/slots/KeptBridge.h"

#include <optional>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "foundation/Localize.h"
#include "foundation/Notices.h"
#include "saves/WaitingSaves.h"
#include "saves/slots/BridgeSaveSlots.h"

namespace {

// For the directory "1-01" the file is "1-01.building", so its extension sets it apart from the
// slots.
std::string PathOfKept(const std::string& directory) {
    return BridgeSaveSlots::GetSlotPathAndFilename(directory, directory + KeptBridge::EXTENSION);
}

// Also compares with the autosaved bridge in the cloud, which another device may have saved.
bool IsOlderThanAutosave(const std::string& directory) {
    const std::string autosave = BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::AUTOSAVE);
    const int64_t written = WaitingSaves::LastWriteTicks(PathOfKept(directory));
    const std::string path = BridgeSaveSlots::GetSlotPathAndFilename(directory, autosave);
    return WaitingSaves::LastWriteTicks(path) > written || BridgeSaveSlots::IsNewerInCloud(autosave, written);
}

}  // namespace

void KeptBridge::Write() {
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    BridgeSaveSlotData slot = BridgeSaveSlots::Create(directory, directory);
    BridgeSaveSlots::StoreCurrentBridge(slot);
    const std::string path = PathOfKept(directory);
    if (path.empty() || slot.m_Bridge == m_Safe) return;
    WaitingSaves::Write(path, slot.SerializeBinary());
    m_Safe = std::move(slot.m_Bridge);
}

bool KeptBridge::Reopen(const std::string& directory) {
    const std::optional<BridgeSaveSlotData> kept = BridgeSaveSlots::Load(PathOfKept(directory));
    // The live bridge is cleared last, when the copy is known to be readable and not older than
    // the autosave. With equal times the copy wins.
    if (!kept || IsOlderThanAutosave(directory) || !Bridge::ClearAndLoadBinary(kept->m_Bridge)) return false;
    Budget::MaybeApplyForcedBudgets(kept->m_UsingUnlimitedBudget, kept->m_UsingUnlimitedMaterials);
    Notices::Add({[] { return Localize::Get("UI_BRIDGE_RESCUED"); }, true});
    return true;
}

void KeptBridge::Drop(const std::string& directory, engine::Saving::Step first) {
    m_Safe = BridgeSave::SerializeBinary();
    if (const std::string path = PathOfKept(directory); !path.empty())
        WaitingSaves::Delete(path, std::move(first));
}
