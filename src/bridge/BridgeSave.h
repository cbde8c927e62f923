#pragma once

#include <span>

#include "records/bridge/BridgeSaveData.h"

// The live bridge as a record, and back.
class BridgeSave {
  public:
    static BridgeSaveData Serialize();
    static engine::Bytes SerializeBinary();
    static void Deserialize(const BridgeSaveData& data);
    // Throws when the bytes hold no whole bridge, before anything has changed.
    static void DeserializeBinary(std::span<const uint8_t> bytes);
    static void CreateSpringsForEdges();  // neutral ones, for edges of files that knew none
};
