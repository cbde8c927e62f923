#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/core/Files.h"
#include "records/bridge/BridgeEdgeProxy.h"
#include "records/bridge/BridgeJointProxy.h"
#include "records/bridge/BridgeSpringProxy.h"
#include "records/bridge/HydraulicsControllerProxy.h"
#include "records/bridge/PistonProxy.h"

// A saved bridge. The same bytes are used in level files, save slots and uploads.
struct BridgeSaveData {
    static constexpr int32_t CURRENT_VERSION = 10;
    // Far more than any bridge needs. Without this limit, a small malicious file could allocate gigabytes.
    static constexpr size_t MaxParts = 20'000;

    int32_t m_Version = CURRENT_VERSION;
    std::vector<BridgeJointProxy> m_BridgeJoints;
    std::vector<BridgeEdgeProxy> m_BridgeEdges;
    std::vector<BridgeSpringProxy> m_BridgeSprings;
    std::vector<PistonProxy> m_Pistons;
    HydraulicsControllerProxy m_HydraulicsController;
    // The level's anchors; only m_IsSplit counts, the rest comes from the level.
    std::vector<BridgeJointProxy> m_Anchors;

    engine::Bytes SerializeBinary() const;
    // Reads a bridge at `offset` and moves `offset` to the byte after it. Throws if the bytes end too early
    // or the bridge has too many parts, and then changes neither the record nor `offset`.
    void DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset);
    void SerializeBinary(RecordArchive& archive);
    size_t CountParts() const;
    bool operator==(const BridgeSaveData&) const = default;
    FIELDS(BridgeSaveData)
};
