#pragma once

#include "records/bridge/BridgeSaveData.h"

struct KeloTwitchAutoSave {
    BridgeSaveData m_BridgeSaveData;
};

// The streamer's own bridges, put aside for those of viewers. None are kept yet.
class KeloTwitchAutoSaves {
  public:
    static void DeleteAll() {}
};
