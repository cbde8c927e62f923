#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "records/bridge/BridgeSaveData.h"

class KeloTwitchHistorySlot;

// A copy of one of the streamer's own bridges, with its row in the window's history.
struct KeloTwitchAutoSave {
    KeloTwitchAutoSave(BridgeSaveData bridgeSaveData, int64_t saveDateTime);

    engine::Ref<KeloTwitchHistorySlot> m_Slot;
    int64_t m_SaveDateTime;  // local ticks
    BridgeSaveData m_BridgeSaveData;
    std::string m_BridgeSaveDataHash;
};

// The streamer's own bridges for the current level, saved before a viewer's bridge replaced them.
class KeloTwitchAutoSaves {
  public:
    static constexpr size_t MAX_SAVES = 999;

    static inline std::vector<std::shared_ptr<KeloTwitchAutoSave>> m_Saves;  // oldest first

    static std::shared_ptr<KeloTwitchAutoSave> Create(BridgeSaveData bridgeSaveData);
    static std::shared_ptr<KeloTwitchAutoSave> GetOldestAutoSave();
    static std::shared_ptr<KeloTwitchAutoSave> GetMostRecentAutoSave();
    static void RemoveOldestAutoSave();
    static void DeleteAll();
};
