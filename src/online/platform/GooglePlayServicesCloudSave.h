#pragma once

#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "saves/SaveGame.h"
#include "saves/SaveItem.h"

// The player's files in the cloud: a list of them, and two queues that load and save one file at a time.
// Without a signed-in player, loads fail at once and saves are dropped.
class GooglePlayServicesCloudSave {
  public:
    // The bytes are empty if the load failed.
    using LoadCallback = std::function<void(engine::CloudStatus, const engine::Bytes&)>;
    struct LoadItem {
        std::string m_Filename;
        LoadCallback m_Callback;
        float m_StartLoadingTime = std::numeric_limits<float>::max();
        bool m_IsLoading = false;
    };

    static constexpr float LOAD_ASYNC_TIMEOUT_SECONDS = 60.0f;

    static inline std::map<std::string, SaveGame> m_TrackedSaveGameMetaData;  // by file name
    static std::deque<LoadItem> m_LoadItemsQueue;
    static inline std::deque<SaveItem> m_SaveItemsQueue;

    static void Init();
    static void UpdateManual();

    static void SaveAsync(const std::string& filename, const std::string& displayName, engine::Bytes bytes,
                          engine::Bytes pngBytes = {});
    // The callback is called exactly once, possibly before LoadAsync returns.
    static void LoadAsync(const std::string& filename, LoadCallback callback);
    static void DeleteAsync(const std::string& filename);
    static void DeleteAll();

    static bool FileExistsInCloud(const std::string& filename);
    // The local time is in UTC ticks, or 0 if there is no local file. If both copies are equally old, the
    // local one is used.
    static bool ShouldLoadFromCloud(const std::string& filename, int64_t lastModifiedLocalFileDateTime);
    static void SetBytesForTrackedSaveGameMetaData(const std::string& filename, const engine::Bytes& bytes);

  private:
    // The platform may answer late or twice. Only an answer to the request that is awaited counts.
    using RequestId = uint64_t;
    using OpenedFile = std::optional<engine::CloudFile>;

    static void OnFetchAllComplete(engine::CloudStatus status, const std::vector<engine::CloudFile>& files);
    static void DropAllRequests();

    static void AdvanceLoadQueue();
    static void OnOpenedForLoad(RequestId requestId, engine::CloudStatus status, const OpenedFile& file);
    static void FinishLoad(engine::CloudStatus status, const engine::Bytes& bytes);

    static void AdvanceSaveQueue();
    static void OnOpenedForWrite(RequestId requestId, engine::CloudStatus status, const OpenedFile& file);
    static void OnWriteComplete(RequestId requestId, engine::CloudStatus status, const OpenedFile& file);

    // Files whose latest save hasn't reached the cloud yet. The cloud stamps a file when it arrives, so an
    // earlier, slow save can look newer than the local file.
    static inline std::set<std::string> m_UnsyncedFiles;
    static inline RequestId m_FetchRequestId = 0;
    static inline RequestId m_LoadRequestId = 0;
    static inline RequestId m_SaveRequestId = 0;
    static inline float m_StartFetchAllSavesTime = 0.0f;
};
