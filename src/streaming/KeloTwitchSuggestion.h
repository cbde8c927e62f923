#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Ref.h"
#include "records/bridge/BridgeSaveData.h"

class KeloTwitchSuggestionSlot;

enum class KeloTwitchSuggestionStatus { UNVIEWED, VIEWED, SIMULATED, FAILED, PASSED };
enum class KeloTwitchSuggestionTag { NONE, NEW_DESIGN, CORRECTION, JUST_FOR_FUN };

// A bridge that a viewer proposes for the level on stream. Held in shared_ptrs, because windows and a run may
// still use a suggestion after it was removed from the list.
struct KeloTwitchSuggestion {
    engine::Ref<KeloTwitchSuggestionSlot> m_Slot;
    std::string m_Username;
    std::string m_OwnerId;
    std::string m_FileId;
    std::string m_LayoutHash;
    int64_t m_DateTime = 0;  // when the suggestion last arrived, in local ticks
    BridgeSaveData m_BridgeSaveData;
    std::string m_BridgeHash;  // of the bytes that the viewer has sent
    // Computed by the game after loading the bridge. It may differ from m_BridgeHash, because a viewer's
    // program can write the same bridge in another form.
    std::string m_BridgeHashAsLoaded;
    bool m_Muted = false;
    KeloTwitchSuggestionStatus m_Status = KeloTwitchSuggestionStatus::UNVIEWED;
    KeloTwitchSuggestionTag m_Tag = KeloTwitchSuggestionTag::NONE;
    int m_NumBitsUsed = 0;  // what the viewer has spent to have it seen earlier

    void SetStatus(KeloTwitchSuggestionStatus status) { m_Status = status; }
    bool HasBeenViewed() const { return m_Status != KeloTwitchSuggestionStatus::UNVIEWED; }
    bool HasBeenSimulated() const { return m_Status >= KeloTwitchSuggestionStatus::SIMULATED; }
    bool HasPassedOrFailed() const { return m_Status >= KeloTwitchSuggestionStatus::FAILED; }
    bool IsOwnerMuted() const;
    // For a label with markup. The viewer's name is escaped, so that it can't contain any.
    std::string GetDisplayNameWithBits() const;
    void UpdateSlotDisplay() const;
};
