#pragma once

#include <string>

#include "records/bridge/BridgeSaveData.h"

enum class KeloTwitchSuggestionStatus { UNVIEWED, VIEWED, SIMULATED, FAILED, PASSED };

// A bridge that a viewer proposes for the level on stream.
struct KeloTwitchSuggestion {
    std::string m_FileId;
    std::string m_BridgeHash;
    BridgeSaveData m_BridgeSaveData;
    KeloTwitchSuggestionStatus m_Status = KeloTwitchSuggestionStatus::UNVIEWED;
};
