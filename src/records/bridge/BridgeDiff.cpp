#include "records/bridge/BridgeDiff.h"

#include <iterator>
#include <list>
#include <string>
#include <unordered_map>
#include <utility>

namespace {

// IdOf returns what identifies a piece of the bridge: its guid, for edges of old bridges the guids of both
// joints.
const std::string& IdOf(const std::string& guid) {
    return guid;
}
const std::string& IdOf(const BridgeSplitJointProxy& joint) {
    return joint.m_BridgeJointGuid;
}
const std::string& IdOf(const HydraulicsControllerPhaseProxy& phase) {
    return phase.m_HydraulicsPhaseGuid;
}
std::string IdOf(const BridgeEdgeProxy& edge) {
    return edge.m_Guid.empty() ? edge.m_NodeA_Guid + edge.m_NodeB_Guid : edge.m_Guid;
}
template <class Piece>
const std::string& IdOf(const Piece& piece) {
    return piece.m_Guid;
}

// Iterators to the records, by their ids. If several have the same one, to the first.
template <class Records>
auto IndexById(Records& records) {
    std::unordered_map<std::string, decltype(records.begin())> index;
    for (auto record = records.begin(); record != records.end(); ++record)
        index.try_emplace(IdOf(*record), record);
    return index;
}

template <class Record>
void ApplyDiff(std::vector<Record>& records, const std::vector<Record>& from, const std::vector<Record>& to);

template <class Record>
void ApplyDiff(Record& record, const Record&, const Record& to) {
    record = to;
}

// Moves the joint by the same distance, because it may stand elsewhere by now.
void ApplyDiff(BridgeJointProxy& joint, const BridgeJointProxy& from, const BridgeJointProxy& to) {
    joint.m_Pos = joint.m_Pos == from.m_Pos ? to.m_Pos : joint.m_Pos + (to.m_Pos - from.m_Pos);
    if (from.m_IsSplit != to.m_IsSplit) joint.m_IsSplit = to.m_IsSplit;
}

void ApplyDiff(HydraulicsControllerPhaseProxy& phase, const HydraulicsControllerPhaseProxy& from,
               const HydraulicsControllerPhaseProxy& to) {
    ApplyDiff(phase.m_PistonGuids, from.m_PistonGuids, to.m_PistonGuids);
    ApplyDiff(phase.m_BridgeSplitJoints, from.m_BridgeSplitJoints, to.m_BridgeSplitJoints);
}

// If the list is still equal to `from`, the result is `to`, including its order. Otherwise only the
// differences between `from` and `to` are applied, element by element.
template <class Record>
void ApplyDiff(std::vector<Record>& records, const std::vector<Record>& from, const std::vector<Record>& to) {
    if (records == from) {
        records = to;
        return;
    }
    const auto inFrom = IndexById(from), inTo = IndexById(to);
    std::list<Record> result;
    for (Record& record : records) {
        const auto old = inFrom.find(IdOf(record)), next = inTo.find(IdOf(record));
        const bool wasThere = old != inFrom.end(), isThere = next != inTo.end();
        if (wasThere && !isThere) continue;
        if (wasThere && *old->second != *next->second) ApplyDiff(record, *old->second, *next->second);
        result.push_back(std::move(record));
    }
    auto inResult = IndexById(result);
    auto position = result.begin();  // restored elements are inserted after their predecessor in `to`
    for (const Record& record : to) {
        auto own = inResult.find(IdOf(record));
        if (own == inResult.end() && !inFrom.contains(IdOf(record)))
            own = inResult.emplace(IdOf(record), result.insert(position, record)).first;
        if (own != inResult.end()) position = std::next(own->second);
    }
    records.assign(std::move_iterator(result.begin()), std::move_iterator(result.end()));
}

}  // namespace

BridgeSaveData ApplyBridgeDiff(BridgeSaveData bridge, const BridgeSaveData& from, const BridgeSaveData& to) {
    ApplyDiff(bridge.m_BridgeJoints, from.m_BridgeJoints, to.m_BridgeJoints);
    ApplyDiff(bridge.m_BridgeEdges, from.m_BridgeEdges, to.m_BridgeEdges);
    ApplyDiff(bridge.m_BridgeSprings, from.m_BridgeSprings, to.m_BridgeSprings);
    ApplyDiff(bridge.m_Pistons, from.m_Pistons, to.m_Pistons);
    ApplyDiff(bridge.m_HydraulicsController.m_Phases, from.m_HydraulicsController.m_Phases,
              to.m_HydraulicsController.m_Phases);
    ApplyDiff(bridge.m_Anchors, from.m_Anchors, to.m_Anchors);
    return bridge;
}
