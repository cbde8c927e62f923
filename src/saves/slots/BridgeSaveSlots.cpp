/*
 * Saves, loads, lists and deletes bridge slots, on the disk and, where available, in the cloud. To
 * save, Create makes a slot, StoreCurrentBridge puts the bridge in, and Save turns it into bytes
 * that go to the cloud and through Write to the disk. Results of writing and deleting arrive in
 * callbacks, which then update m_SlotMetaData. That map is what the lists show;
 * RefreshSlotsMetaData fills it for one level, and the budget getters that use it know nothing
 * about other levels.
 */
#include "saves/slots/BridgeSaveSlots.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <exception>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/DateText.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Label.h"
#include "foundation/FileErrors.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/MobileServices.h"
#include "online/platform/PlatformLog.h"
#include "records/bridge/BridgeSaveData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SaveRetryQueue.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"

using engine::Bytes;
using engine::FileResult;
using engine::LogWarning;

namespace {

// Turns the exceptions of DeserializeBinary into a result. After an error the slot keeps the
// members read so far, which MetaDataOfDamaged uses.
FileResult DecodeSlot(const Bytes& bytes, const std::string& source, BridgeSaveSlotData& slot) {
    try {
        slot.DeserializeBinary(bytes);
        return {};
    } catch (const std::exception& error) {
        LogWarning(std::string("Caught exception '") + error.what() + "' trying load '" + source + "'");
        return FileErrors::Damaged;
    }
}

// When the slot can't be read completely, `slot` holds what could be read before the error.
FileResult ReadSlot(const std::string& path, BridgeSaveSlotData& slot) {
    Bytes bytes;
    if (const FileResult result = SaveRetryQueue::ReadFile(path, bytes); !result) return result;
    if (!bytes.empty()) return DecodeSlot(bytes, path, slot);
    LogWarning("Loaded bridge save slot '" + path + "' that is zero bytes");
    return FileErrors::Damaged;
}

// Stricter than DecodeSlot: it also reads the bridge inside the slot, which is otherwise just a
// block of bytes. Both are read into temporary objects and thrown away.
bool IsValidSlot(const Bytes& bytes) {
    try {
        BridgeSaveSlotData slot;
        slot.DeserializeBinary(bytes);
        size_t offset = 0;
        BridgeSaveData().DeserializeBinary(slot.m_Bridge, offset);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

// SaveReserved stores the internal slot name as the display name, so it is replaced here by text
// in the player's language.
void LocalizeReservedName(BridgeSaveSlotData& slot, const std::string& filename) {
    if (BridgeSaveSlots::IsReservedFilename(filename))
        slot.m_DisplayName = BridgeSaveSlots::GetLocalizedSlotNameFromFilename(filename);
}

// Returns nothing if the download failed, was empty or can't be decoded.
std::optional<BridgeSaveSlotData> SlotFromCloud(const std::string& filename, engine::CloudStatus status,
                                                const Bytes& bytes) {
    if (status != engine::CloudStatus::Success || bytes.empty()) return std::nullopt;
    PlatformLog::Write("OnLoadSlotFromCloudComplete: " + engine::NameOf(status) +
                       " BytesLen: " + std::to_string(bytes.size()) + " ");
    std::optional<BridgeSaveSlotData> slot(std::in_place);
    if (!DecodeSlot(bytes, filename, *slot)) return std::nullopt;
    // Done after decoding, so that damaged bytes aren't kept for this file.
    GooglePlayServicesCloudSave::SetBytesForTrackedSaveGameMetaData(filename, bytes);
    LocalizeReservedName(*slot, filename);
    return slot;
}

// Returns copies, because deleting a file in the cloud may change the tracked list immediately.
std::vector<engine::CloudFile> SlotsInCloud() {
    std::vector<engine::CloudFile> files;
    if (!MobileServices::IsCloudSaveAvailable()) return files;
    for (const auto& [filename, saveGame] : GooglePlayServicesCloudSave::m_TrackedSaveGameMetaData)
        if (filename.ends_with(BridgeSaveSlots::SAVE_EXTENSION)) files.push_back(saveGame.m_MetaData);
    return files;
}

SaveSlotMetaData MetaDataOf(const std::string& filename, const BridgeSaveSlotData& slot) {
    return {filename, slot.m_DisplayName, slot.m_Budget, slot.m_LastWriteTimeTicks};
}

// The display name comes early in the format, so it can often still be read from a file that was
// cut off; otherwise the date of the file serves as the name. The budget counts as unknown even if
// it could be read.
SaveSlotMetaData MetaDataOfDamaged(const std::string& filename, const std::string& path,
                                   const BridgeSaveSlotData& partialSlot) {
    // File times are in UTC, but the times in slots and in the list are local.
    const int64_t written = engine::UtcToLocalTicks(engine::LastWriteTicks(path));
    const std::string name = partialSlot.m_DisplayName.empty()
                                 ? BridgeSaveSlots::GetDefaultNewSlotName(written)
                                 : partialSlot.m_DisplayName;
    return {filename, name, BridgeSaveSlots::UNKNOWN_BUDGET, written, true};
}

// A template because the load and save panels share no base here, just the two members used below.
template <class Panel>
void RemoveRow(Panel& panel, FileSlot& slot) {
    panel.m_FileLoader->DeleteSlot(&slot);
    panel.RefreshSelectedSlotAfterDelete();
}

}  // namespace

// Leaves the bridge and its budget empty until StoreCurrentBridge fills them. The thumbnail isn't
// set by either.
BridgeSaveSlotData BridgeSaveSlots::Create(const std::string& slotFilename, const std::string& displayName) {
    BridgeSaveSlotData slot;
    slot.m_Version = CURRENT_VERSION;
    slot.m_PhysicsVersion = GameManager::GetPhysicsEngineVersion();
    slot.m_DisplayName = displayName;
    slot.m_SlotFilename = slotFilename;
    slot.m_LastWriteTimeTicks = engine::Time::LocalTicks();
    return slot;
}

void BridgeSaveSlots::StoreCurrentBridge(BridgeSaveSlotData& slotData) {
    // During a run the live bridge is bent or broken, so save the copy from before the run. The state alone
    // doesn't tell: it is still SIM when another level has just been loaded out of a run, and the copy
    // doesn't belong to that level.
    const bool isRunning = GameStateManager::GetState() == GameState::SIM && Bridge::IsSimulating();
    // Pieces of a traced bridge that haven't appeared yet wouldn't be saved.
    BridgeTrace::ShowWholeFill();
    slotData.m_Bridge = isRunning ? Bridge::m_BridgeRestore.SerializeBinary() : BridgeSave::SerializeBinary();
    // The cost is a float, but slots and the cloud description hold whole numbers.
    slotData.m_Budget = engine::RoundToInt(Budget::m_BridgeCost);
    slotData.m_UsingUnlimitedMaterials = Budget::m_UsingForcedUnlimitedMaterial;
    slotData.m_UsingUnlimitedBudget = Budget::m_UsingForcedUnlimitedBudget;
}

// The cloud and the disk get the same bytes. The two saves don't wait for each other, so one can
// succeed while the other fails. If the slot can't be turned into bytes, neither is started.
engine::AsyncSave BridgeSaveSlots::Save(const std::string& directory, const BridgeSaveSlotData& slotData) {
    const std::string filename = AddFileExtension(slotData.m_SlotFilename);
    Bytes bytes;
    try {
        bytes = slotData.SerializeBinary();
    } catch (const std::exception& error) {
        LogWarning("Failed to save bridge save slot '" + filename + "' due to exception " + error.what());
        return engine::AsyncSave();
    }
    if (MobileServices::IsCloudSaveAvailable()) {
        const std::string description =
            EncodeDescriptionForCloudSaves(slotData.m_Budget, slotData.m_DisplayName);
        GooglePlayServicesCloudSave::SaveAsync(filename, description, bytes);
    }
    // The callback holds a copy of the slot, because the caller's may be gone when the write ends.
    // The list changes after a successful write, so it doesn't show a bridge that isn't on the
    // disk.
    return Write(directory, filename, bytes).Then([slotData](bool isWritten) {
        if (isWritten) UpdateSlotMetaData(slotData);
    });
}

engine::AsyncSave BridgeSaveSlots::Write(const std::string& directory, const std::string& filename,
                                         std::span<const uint8_t> bytes) {
    const std::string path = GetSlotPathAndFilename(directory, filename);
    // The path is empty if no folder name can be made from the directory.
    if (path.empty()) return FileResult{EINVAL};
    // The game itself fills the reserved slots; all others are saved by the player.
    const auto write =
        IsReservedFilename(filename) ? SaveRetryQueue::Write : SaveRetryQueue::WriteWithoutRetry;
    // The bytes are copied, because the span doesn't own them and the write may outlast the
    // caller's buffer. IsValidSlot decides whether the file already at this path counts as
    // damaged.
    return write(path, {bytes.begin(), bytes.end()}, Utils::RenameIfDamaged(path, IsValidSlot))
        .Then([path](FileResult result) {
            if (!result) LogWarning("Failed to write " + path + " due to exception " + result.ErrorMessage());
        });
}

engine::AsyncSave BridgeSaveSlots::SaveReserved(const std::string& directory, ReservedSlot slot) {
    const std::string name = GetReservedSlotName(slot);
    BridgeSaveSlotData slotData = Create(GenerateNewSlotFilename(directory, name), name);
    // Must come before Save, because Create returns a slot without a bridge.
    StoreCurrentBridge(slotData);
    return Save(directory, slotData);
}

// Unlike LoadSlot, this takes a full path and leaves the stored display name as it is, also for
// reserved slots.
std::optional<BridgeSaveSlotData> BridgeSaveSlots::Load(const std::string& pathAndFilename) {
    BridgeSaveSlotData slot;
    return ReadSlot(pathAndFilename, slot) ? std::optional(std::move(slot)) : std::nullopt;
}

// For callers that need a complete slot or none: what was read before an error is dropped.
std::optional<BridgeSaveSlotData> BridgeSaveSlots::LoadSlot(const std::string& directory,
                                                            const std::string& filename) {
    BridgeSaveSlotData slot;
    return LoadSlot(directory, filename, slot) ? std::optional(std::move(slot)) : std::nullopt;
}

// For callers that want to know the reason of a failure. The slot may then be partly filled.
FileResult BridgeSaveSlots::LoadSlot(const std::string& directory, const std::string& filename,
                                     BridgeSaveSlotData& slot) {
    const FileResult result = ReadSlot(GetSlotPathAndFilename(directory, filename), slot);
    // Also done after a failure, so that a damaged reserved slot still has a name to show.
    LocalizeReservedName(slot, filename);
    return result;
}

bool BridgeSaveSlots::IsNewerInCloud(const std::string& directory, const std::string& filename) {
    return IsNewerInCloud(filename,
                          SaveRetryQueue::LastWriteTicks(GetSlotPathAndFilename(directory, filename)));
}

// Compares with a time in UTC, not with the local time stored in a slot. Without cloud saves, the
// answer is no.
bool BridgeSaveSlots::IsNewerInCloud(const std::string& filename, int64_t utcTicks) {
    return MobileServices::IsCloudSaveAvailable() && MobileServices::ShouldLoadFromCloud(filename, utcTicks);
}

// One request counts at a time. A new one replaces the older one, whose superseded function is
// called if it has one, and whose answer is ignored when it arrives.
void BridgeSaveSlots::LoadSlotFromCloudAsync(const std::string& filename, LoadSlotCallback callback,
                                             std::function<void()> superseded) {
    const std::shared_ptr<CloudRequest> older = m_LoadSlotFromCloudCallback;
    if (older && older->superseded) older->superseded();
    const auto request =
        std::make_shared<CloudRequest>(CloudRequest{std::move(callback), std::move(superseded)});
    // Set before LoadAsync, because an answer that came immediately would otherwise be taken for
    // an outdated one.
    m_LoadSlotFromCloudCallback = request;
    GooglePlayServicesCloudSave::LoadAsync(
        filename, [filename, request](engine::CloudStatus status, const Bytes& bytes) {
            // Each request is an object of its own, so comparing the pointers tells them apart
            // even if they ask for the same file.
            if (request != m_LoadSlotFromCloudCallback) return;
            // Cleared before the callback runs, because the callback may start the next request,
            // which would be lost if this came afterwards.
            m_LoadSlotFromCloudCallback.reset();
            const std::optional<BridgeSaveSlotData> slot = SlotFromCloud(filename, status, bytes);
            // The slot lives until the callback returns; whoever needs it longer has to copy it.
            // Null means that it couldn't be loaded.
            request->answered(slot ? &*slot : nullptr);
        });
}

void BridgeSaveSlots::DeleteReserved(const std::string& directory, ReservedSlot slot,
                                     engine::AsyncSave::Precondition precondition) {
    DeleteFile(directory, GenerateNewSlotFilename(directory, GetReservedSlotName(slot)),
               std::move(precondition));
}

engine::AsyncSave BridgeSaveSlots::DeleteFile(const std::string& directory, const std::string& filename,
                                              engine::AsyncSave::Precondition precondition) {
    const std::string path = GetSlotPathAndFilename(directory, filename);
    return SaveRetryQueue::Delete(path, std::move(precondition)).Then([path, filename](bool isDeleted) {
        // By now, there may be another bridge in this slot.
        if (!isDeleted || engine::FileExists(path)) return;
        if (MobileServices::IsCloudSaveAvailable()) GooglePlayServicesCloudSave::DeleteAsync(filename);
        RemoveSlotMetaData(filename);
    });
}

// Asks first; the deletion starts in the callback when the player agrees. A further question
// replaces the remembered row.
void BridgeSaveSlots::SlotDeleteCallback(FileSlot& slot) {
    m_SlotToDelete = &slot;
    // The player chose the name, so it may contain characters that the message would take for
    // markup.
    PopUpMessage::AskBeforeLoss(
        Localize::Get("POPUP_DELETE_SLOT", engine::EscapeMarkup(slot.m_DisplayName->Text())), [] {
            if (m_SlotToDelete) DeleteSaveSlot(*m_SlotToDelete);
            m_SlotToDelete = nullptr;
        });
}

void BridgeSaveSlots::DeleteSaveSlot(FileSlot& slot) {
    // Copied now, because the row may no longer exist when the deletion has ended.
    const std::string name = slot.m_DisplayName->Text();
    slot.Object().SetActive(false);  // comes back if the file can't be deleted
    const engine::AsyncSave deletion = DeleteFile(GetDirectoryForSaveSlot(), slot.m_FileName);
    deletion.Then([name, row = engine::Ref(&slot)](FileResult result) {
        // Comes before the check of the row, so the player hears of the failure even if the list
        // has changed.
        if (!result) PopUpWarning::Display(FileErrors::DescribeFailedDelete(name, result));
        if (!row) return;  // the list has been filled again since
        if (!result) return row->Object().SetActive(true);
        const GameUI& ui = *GameUI::m_Instance;
        // The same kind of row is used in both panels; if the load panel isn't open, the row
        // belongs to the save panel.
        if (ui.m_LoadBridge->Object().IsActiveInTree())
            RemoveRow(*ui.m_LoadBridge, *row);
        else
            RemoveRow(*ui.m_SaveBridge, *row);
    });
}

void BridgeSaveSlots::DeleteAllReservedSlotSaves() {
    for (const engine::CloudFile& file : SlotsInCloud()) {
        if (!IsReservedFilename(file.filename)) continue;
        GooglePlayServicesCloudSave::DeleteAsync(file.filename);
        // The deletion runs on its own, so the entry is removed here for SlotsInCloud to stop
        // listing it at once.
        GooglePlayServicesCloudSave::m_TrackedSaveGameMetaData.erase(file.filename);
    }
    // Has to happen before the files are deleted, or a save that is still waiting could bring one
    // back.
    SaveRetryQueue::CancelSavesInFolder(GetSavePath());
    // The listed paths are relative to the save folder and are joined to it again for deleting.
    // IsReservedFilename accepts paths too, because it looks at what follows the last '~'.
    // Recovery copies of bridges are removed as well.
    for (const std::string& path : engine::ListFilesRecursive(GetSavePath()))
        if (IsReservedFilename(path) || path.ends_with(RecoveryCopy::BRIDGE_EXTENSION))
            Utils::DeleteFile(engine::JoinPath(GetSavePath(), path));
    std::erase_if(m_SlotMetaData, [](const auto& entry) { return IsReservedFilename(entry.first); });
}

// For a slot that exists both locally and in the cloud, the list shows the copy that would be loaded.
void BridgeSaveSlots::RefreshSlotsMetaData(const std::string& levelname) {
    m_SlotMetaData.clear();
    // The cloud goes first, so that local files can then replace its entries unless the cloud copy
    // is newer.
    for (const engine::CloudFile& file : SlotsInCloud()) {
        // Cut at the last '~', since the level's name may contain others: "A~B~Mine.slot" belongs
        // to level "A~B".
        if (file.filename.substr(0, file.filename.rfind('~')) != levelname) continue;
        // Name and budget come from the description, so the bridge itself needn't be downloaded
        // for the list.
        m_SlotMetaData[file.filename] = {file.filename,
                                         ParseDisplayNameFromCloudDescription(file.description),
                                         ParseBudgetFromCloudDescription(file.description),
                                         engine::UtcToLocalTicks(file.lastModifiedTicks)};
    }
    for (const std::string& filename : GetSlotFileInfos(levelname)) {
        if (FilenameExists(filename) && IsNewerInCloud(levelname, filename)) continue;
        const std::string path = GetSlotPathAndFilename(levelname, filename);
        BridgeSaveSlotData slot;
        // Take the name from the file's content, because the player may have renamed the file by hand.
        m_SlotMetaData[filename] =
            ReadSlot(path, slot) ? MetaDataOf(filename, slot) : MetaDataOfDamaged(filename, path, slot);
    }
}

// A slot that is already listed keeps its time, and thus its place in the list.
void BridgeSaveSlots::UpdateSlotMetaData(const BridgeSaveSlotData& slotData) {
    SaveSlotMetaData& entry =
        m_SlotMetaData.try_emplace(slotData.m_SlotFilename, MetaDataOf(slotData.m_SlotFilename, slotData))
            .first->second;
    // Sets name and budget for old entries; for one that was just added, they are the same
    // already.
    entry.m_DisplayName = slotData.m_DisplayName;
    entry.m_Budget = slotData.m_Budget;
    // The slot has just been written in full, which replaces a damaged file.
    entry.m_IsDamaged = false;
}

int32_t BridgeSaveSlots::GetBudgetFromMetaData(const std::string& filename) {
    const auto found = m_SlotMetaData.find(filename);
    return found == m_SlotMetaData.end() ? UNKNOWN_BUDGET : found->second.m_Budget;
}

// Reads the list and not the disk, so RefreshSlotsMetaData must have run for this level.
int32_t BridgeSaveSlots::GetBudgetForReservedSlot(const std::string& directory, ReservedSlot slot) {
    return GetBudgetFromMetaData(GetReservedSlotFilename(directory, slot));
}

// Reads the slots from the disk, so it doesn't depend on which level is listed. A slot that is
// absent or damaged counts as unknown, and the result is -1 if no cost is known.
int32_t BridgeSaveSlots::GetScoreForBudgetSlot(const std::string& directory, bool unbreaking) {
    const auto costOf = [&](ReservedSlot slot) {
        const auto bridge = LoadSlot(directory, GetReservedSlotFilename(directory, slot));
        return bridge ? bridge->m_Budget : UNKNOWN_BUDGET;
    };
    // If the game ends unexpectedly, the bridge with breaks may outlive a cheaper one without.
    const int32_t withoutBreaks = costOf(ReservedSlot::BUDGET_PERFECTION);
    // With 900 without breaks and 1000 with breaks, the result is 900 in both cases. The minimum
    // needs UNKNOWN_BUDGET to be above real costs, so that an empty slot doesn't hide the other
    // one.
    const int32_t cost = unbreaking ? withoutBreaks : std::min(withoutBreaks, costOf(ReservedSlot::BUDGET));
    return cost == UNKNOWN_BUDGET ? -1 : cost;
}
