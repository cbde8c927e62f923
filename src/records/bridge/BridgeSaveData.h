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

// A player's bridge. It has a file format of its own, which stands in levels, save slots and uploads.
struct BridgeSaveData {
    static constexpr int32_t CURRENT_VERSION = 10;
    // Far beyond any bridge that could be run. A small file could otherwise ask for gigabytes.
    static constexpr size_t MostParts = 20'000;

    int32_t m_Version = CURRENT_VERSION;
    std::vector<BridgeJointProxy> m_BridgeJoints;
    std::vector<BridgeEdgeProxy> m_BridgeEdges;
    std::vector<BridgeSpringProxy> m_BridgeSprings;
    std::vector<PistonProxy> m_Pistons;
    HydraulicsControllerProxy m_HydraulicsController;
    std::vector<BridgeJointProxy> m_Anchors;  // of the level; the bridge only decides which are split

    engine::Bytes SerializeBinary() const;
    // Reads from the offset on and moves it behind the bridge. Throws when the bytes end too early, or hold
    // too many parts, and then the record and the offset stay as they were.
    void DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset);
    void SerializeBinary(RecordArchive& archive);
    size_t CountParts() const;
    bool operator==(const BridgeSaveData&) const = default;
    FIELDS(BridgeSaveData)
};
