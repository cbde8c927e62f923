/*
 * Converts a whole bridge to and from bytes. One routine serves both directions: it handles the
 * version first, because the checks after it decide which lists the bytes contain. Reading builds
 * a separate record and assigns it only on success, so an exception leaves the old bridge intact.
 */
#include "records/bridge/BridgeSaveData.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

engine::Bytes BridgeSaveData::SerializeBinary() const {
    return RecordArchive::Write(*this);
}

void BridgeSaveData::DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset) {
    *this = RecordArchive::Read<BridgeSaveData>(bytes, offset);
}

// Weighs the bridge by its elements. For example, 2 joints, 1 spring edge and 1 spring slider
// count 2 + 1 + 1 + 5 = 9.
size_t BridgeSaveData::CountParts() const {
    constexpr size_t PartsOfCoil = 5;  // a spring's coil takes about as much memory as 5 joints
    const auto isSpring = [](const BridgeEdgeProxy& edge) {
        return edge.m_Material == BridgeMaterialType::SPRING;
    };
    size_t parts = m_BridgeJoints.size() + m_BridgeEdges.size() + m_BridgeSprings.size() + m_Pistons.size() +
                   PartsOfCoil * static_cast<size_t>(std::ranges::count_if(m_BridgeEdges, isSpring));
    // A phase counts itself too, so that many empty phases also reach the limit.
    for (const HydraulicsControllerPhaseProxy& phase : m_HydraulicsController.m_Phases)
        parts += 1 + phase.m_PistonGuids.size() + phase.m_BridgeSplitJoints.size();
    return parts;
}

void BridgeSaveData::SerializeBinary(RecordArchive& archive) {
    archive.Version(m_Version);
    // Such bridges end after the version, and their lists stay empty.
    if (archive.Before(2)) return;
    archive(m_BridgeJoints, m_BridgeEdges);
    if (archive.Since(7)) archive(m_BridgeSprings);
    archive(m_Pistons, m_HydraulicsController);
    // These versions contain a list of guids, and versions 4 to 8 a bool, that are no longer used.
    if (archive.Since(5) && archive.Before(6)) archive.Discard<std::vector<std::string>>();
    if (archive.Since(6)) archive(m_Anchors);
    if (archive.Since(4) && archive.Before(9)) archive.Discard<bool>();
    if (archive.IsReading() && CountParts() > MaxParts) throw std::runtime_error("too many parts");
}

FIELDS_OF(BridgeSaveData, m_Version, m_BridgeJoints, m_BridgeEdges, m_BridgeSprings, m_Pistons,
          m_HydraulicsController, m_Anchors)
