#pragma once

#include <span>

#include "records/bridge/BridgeSaveData.h"

// Converts the current bridge into a record that can be saved, and back.
class BridgeSave {
  public:
    static BridgeSaveData Serialize();
    static engine::Bytes SerializeBinary();
    static void Deserialize(const BridgeSaveData& data);
    // Throws if the bytes hold no complete bridge; nothing has changed then.
    static void DeserializeBinary(std::span<const uint8_t> bytes);
    static void CreateSpringsForEdges();  // for spring edges from old files, which store no springs
};
