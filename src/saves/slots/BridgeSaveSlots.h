#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/AsyncSave.h"
#include "engine/core/Time.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "saves/SaveSlotMetaData.h"
#include "saves/slots/BridgeSaveSlotData.h"

class FileSlot;

// Slots that the game fills by itself: the bridge that was built last, the cheapest one that passed with
// breaks, and the cheapest one that passed without.
enum class ReservedSlot : int { AUTOSAVE, BUDGET, BUDGET_PERFECTION };

// Saves, loads, lists and deletes the player's bridges. Each level has its own directory. The directory's
// name is also the start of the file names ("1-01~AutoSave.slot"), because the cloud has no folders.
class BridgeSaveSlots {
  public:
    // Called with null when the slot can't be loaded.
    using LoadSlotCallback = std::function<void(const BridgeSaveSlotData*)>;

    static constexpr int32_t CURRENT_VERSION = 3;
    static constexpr const char* SAVE_DIRECTORY = "SaveSlots";
    static constexpr const char* SAVE_EXTENSION = ".slot";
    static constexpr const char* AUTOSAVE_SLOT_NAME = "AutoSave";
    static constexpr const char* BUDGET_SLOT_NAME = "LowestBudget";
    static constexpr const char* BUDGET_PERFECTION_SLOT_NAME = "LowestBudgetNoBreaks";
    // Higher than any real cost.
    static constexpr int32_t UNKNOWN_BUDGET = std::numeric_limits<int32_t>::max();

    // The slots of the level for which RefreshSlotsMetaData was called last, by file name.
    static inline std::map<std::string, SaveSlotMetaData> m_SlotMetaData;

    // Names and paths, in BridgeSaveSlotNames.cpp. A path is empty when its names could lead out of the
    // folder of all slots.
    static std::string GetSavePath();
    static std::string GetDirectoryForSaveSlot();
    // For a campaign level, by the name of its layout's file.
    static std::string GetDirectoryForLayout(const std::string& layoutFilename);
    static std::vector<std::string> GetSlotFileInfos(const std::string& directory);  // file names
    static std::string GetSlotPathAndFilename(const std::string& directory, const std::string& filename);
    static std::string AddFileExtension(const std::string& name);
    static std::string GenerateNewSlotFilename(const std::string& directory, const std::string& name);
    static std::string GetReservedSlotName(ReservedSlot slot);
    static std::string GetReservedSlotFilename(const std::string& directory, ReservedSlot slot);
    static bool IsReservedFilename(const std::string& filename);
    // Returns "" unless the file is a reserved slot.
    static std::string GetLocalizedSlotNameFromFilename(const std::string& filename);
    static bool LevelNameIsChallenge(const std::string& name);
    static std::string GetDefaultNewSlotName(int64_t localTicks = engine::Time::LocalTicks());
    static std::string EncodeDescriptionForCloudSaves(int32_t budget, const std::string& displayName);
    static int32_t ParseBudgetFromCloudDescription(const std::string& description);
    static std::string ParseDisplayNameFromCloudDescription(const std::string& description);

    // Saving. After a failure, the old file is still intact.
    static BridgeSaveSlotData Create(const std::string& slotFilename, const std::string& displayName);
    // Stores the bridge, its cost and the unlimited flags in the slot. During a run, that is the bridge as it
    // was before the run.
    static void StoreCurrentBridge(BridgeSaveSlotData& slotData);
    // Save also sends the slot to the cloud and updates the list of slots. Write only writes the file.
    static engine::AsyncSave Save(const std::string& directory, const BridgeSaveSlotData& slotData);
    static engine::AsyncSave Write(const std::string& directory, const std::string& filename,
                                   std::span<const uint8_t> bytes);
    static engine::AsyncSave SaveReserved(const std::string& directory, ReservedSlot slot);

    // Loading. When a file can't be read completely, the results are empty. The last function also tells why,
    // and fills `slot` with what comes before the damage.
    static std::optional<BridgeSaveSlotData> Load(const std::string& pathAndFilename);
    static std::optional<BridgeSaveSlotData> LoadSlot(const std::string& directory,
                                                      const std::string& filename);
    static engine::FileResult LoadSlot(const std::string& directory, const std::string& filename,
                                       BridgeSaveSlotData& slot);
    // Newer than the local file, or than a time.
    static bool IsNewerInCloud(const std::string& directory, const std::string& filename);
    static bool IsNewerInCloud(const std::string& filename, int64_t utcTicks);
    // Only one request can be pending. A newer one replaces it; the replaced request gets a call of
    // `superseded` instead of its answer. Another level ends it without a call.
    static void LoadSlotFromCloudAsync(const std::string& filename, LoadSlotCallback callback,
                                       std::function<void()> superseded = {});

    // Deleting, both the local file and the copy in the cloud. If `precondition` fails, the slot stays.
    static void DeleteReserved(const std::string& directory, ReservedSlot slot,
                               engine::AsyncSave::Precondition precondition = {});
    static engine::AsyncSave DeleteFile(const std::string& directory, const std::string& filename,
                                        engine::AsyncSave::Precondition precondition = {});
    static void SlotDeleteCallback(FileSlot& slot);  // for a slot's delete button; asks the player first
    static void DeleteSaveSlot(FileSlot& slot);
    static void DeleteAllReservedSlotSaves();

    // The list of a level's slots.
    static void RefreshSlotsMetaData(const std::string& levelname);  // the name of the level's directory
    static void UpdateSlotMetaData(const BridgeSaveSlotData& slotData);
    static void RemoveSlotMetaData(const std::string& filename) { m_SlotMetaData.erase(filename); }
    static bool FilenameExists(const std::string& filename) { return m_SlotMetaData.contains(filename); }
    static bool FilenameExistsInSlotInfos(const std::string& filename) { return FilenameExists(filename); }
    // Both return UNKNOWN_BUDGET if m_SlotMetaData has no such slot.
    static int32_t GetBudgetFromMetaData(const std::string& filename);
    static int32_t GetBudgetForReservedSlot(const std::string& directory, ReservedSlot slot);
    // The cost of the cheapest bridge that passed, read from the slot's file; -1 if there is none.
    static int32_t GetScoreForBudgetSlot(const std::string& directory, bool unbreaking);

  private:
    struct CloudRequest {
        LoadSlotCallback answered;
        std::function<void()> superseded;
    };

    static std::string GetSlotFolder(const std::string& directory);

    static inline LevelScoped<std::shared_ptr<CloudRequest>> m_LoadSlotFromCloudCallback{};
    static inline engine::Ref<FileSlot> m_SlotToDelete;
};
