/*
 * Turns a viewer's bytes into a BridgeSaveData, or into nullopt if a check fails. Read decodes the
 * record and then runs the checks, which report a failure by throwing through Require; Read
 * catches that and logs it. The counts are checked first, so the later checks loop over lists of
 * limited size. CheckEdges compares the bridge with the level's anchors and center, so the level
 * has to be loaded before Read is called.
 */
#include "streaming/SuggestionReader.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <utility>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "level/WorldBounds.h"
#include "records/RecordArchive.h"

namespace SuggestionReader {
namespace {

// A joint's position and the number of edge ends attached to it so far.
struct JointUse {
    engine::Vector3 position;
    size_t numEdges = 0;
};
using JointsById = std::map<std::string_view, JointUse>;

// The error is a plain C string, so a check that passes builds no std::string.
void Require(bool condition, const char* error) {
    if (!condition) throw std::runtime_error(error);
}

bool IsMadeOfLinks(BridgeMaterialType material) {
    using enum BridgeMaterialType;
    return material == ROPE || material == CABLE || material == BUNGINE_ROPE || material == SPRING;
}

// Besides the materials made of links, hydraulics count as moving, but they add nothing to the
// total link length in CheckEdges.
bool IsMoving(const BridgeEdgeProxy& edge) {
    return IsMadeOfLinks(edge.m_Material) || edge.m_Material == BridgeMaterialType::HYDRAULICS;
}

void CheckCounts(const BridgeSaveData& bridge) {
    Require(bridge.m_BridgeJoints.size() + bridge.m_Anchors.size() <= MaxJoints, "too many joints");
    Require(bridge.m_BridgeEdges.size() <= MaxEdges, "too many edges");
    Require(bridge.m_BridgeSprings.size() + bridge.m_Pistons.size() <= MaxMovingEdges,
            "too many springs and pistons");
    // count_if returns a signed number and the limit is unsigned; cmp_less_equal compares them
    // without converting the sign.
    Require(std::cmp_less_equal(std::ranges::count_if(bridge.m_BridgeEdges, IsMoving), MaxMovingEdges),
            "too many moving edges");
    // An entry in m_Anchors can also split a joint, namely the one with the same id.
    const auto split = std::ranges::count_if(bridge.m_BridgeJoints, &BridgeJointProxy::m_IsSplit) +
                       std::ranges::count_if(bridge.m_Anchors, &BridgeJointProxy::m_IsSplit);
    Require(std::cmp_less_equal(split, MaxSplitJoints), "too many split joints");
    size_t entries = 0;
    // The 1 stands for the phase itself, so empty phases count too. A phase with 3 pistons and 2
    // split joints adds 6.
    for (const HydraulicsControllerPhaseProxy& phase : bridge.m_HydraulicsController.m_Phases)
        entries += 1 + phase.m_PistonGuids.size() + phase.m_BridgeSplitJoints.size();
    Require(entries <= MaxPhaseEntries, "too much in the hydraulics controller");
}

// Checks the ids that the game stores or logs. All other ids only refer to one of these.
void CheckIds(const BridgeSaveData& bridge) {
    const auto check = [](const std::string& id) { Require(id.size() <= MaxIdLength, "an id is too long"); };
    const auto checkAll = [&](const auto& parts) {
        for (const auto& part : parts) check(part.m_Guid);
    };
    checkAll(bridge.m_BridgeJoints);
    checkAll(bridge.m_BridgeEdges);
    checkAll(bridge.m_BridgeSprings);
    checkAll(bridge.m_Pistons);
    for (const HydraulicsControllerPhaseProxy& phase : bridge.m_HydraulicsController.m_Phases)
        check(phase.m_HydraulicsPhaseGuid);
}

// The joints at the positions that loading will give them. The level's anchors stay where they are, and if
// several joints have the same id, the first one counts.
JointsById CollectJoints(const BridgeSaveData& bridge) {
    // The keys are views of the ids in `bridge` and in the level's joints, so the map must not be
    // used after either is changed or destroyed.
    JointsById joints;
    // try_emplace keeps an existing entry, so the order of these loops decides which position
    // wins. The level's anchors come first: a viewer's joint with an anchor's id doesn't move it.
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->m_IsAnchor) joints.try_emplace(joint->m_Guid, JointUse{joint->m_BuildPos});
    const engine::Vector2 center = WorldBounds::GetCenterPointBetweenBookends();
    const auto add = [&](const BridgeJointProxy& joint) {
        // Checked before the insertion, so a joint whose id is already taken also has to lie
        // within the limit. The center has z = 0, so depth adds to the distance.
        Require((joint.m_Pos - engine::Vector3{center.x, center.y, 0.0f}).Length() <= MaxDistanceFromCenter,
                "a joint lies far outside the level");
        joints.try_emplace(joint.m_Guid, JointUse{joint.m_Pos});
    };
    // Joints that aren't anchors take precedence over anchors with the same id. The second loop
    // offers all joints again, but adds only ids that are still missing.
    for (const BridgeJointProxy& joint : bridge.m_BridgeJoints)
        if (!joint.m_IsAnchor) add(joint);
    for (const BridgeJointProxy& joint : bridge.m_BridgeJoints) add(joint);
    for (const BridgeJointProxy& anchor : bridge.m_Anchors) add(anchor);
    return joints;
}

void CheckEdges(const BridgeSaveData& bridge) {
    JointsById joints = CollectJoints(bridge);
    const auto attach = [&](const std::string& id) {
        const auto joint = joints.find(id);
        Require(joint != joints.end(), "an edge ends at no joint");
        // Counts first and then compares: the 64th edge end at a joint passes, the 65th throws. An
        // edge with both ends at the same joint counts twice.
        Require(++joint->second.numEdges <= MaxEdgesPerJoint, "too many edges at one joint");
        return joint->second.position;
    };
    // Adds up the straight distances between the ends. Two ropes of 3000 and 2500 make 5500, which
    // is over the limit of 5000 although each alone is below it.
    float totalLinkLength = 0.0f;
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges) {
        const float length = (attach(edge.m_NodeA_Guid) - attach(edge.m_NodeB_Guid)).Length();
        if (IsMadeOfLinks(edge.m_Material)) totalLinkLength += length;
    }
    Require(totalLinkLength <= MaxTotalLinkLength, "too much rope");
}

}  // namespace

std::optional<BridgeSaveData> Read(std::span<const uint8_t> bytes) {
    try {
        Require(bytes.size() <= MaxBytes, "too many bytes");
        BridgeSaveData bridge;
        size_t offset = 0;
        bridge.DeserializeBinary(bytes, offset);
        CheckCounts(bridge);
        CheckIds(bridge);
        Require(RecordArchive::HasOnlyFiniteNumbers(bridge), "a value is no number");
        CheckEdges(bridge);
        return bridge;
    } catch (const std::exception& error) {
        // Also reached when decoding itself throws, including std::bad_alloc, which derives from
        // std::exception.
        engine::LogWarning(std::string("Dropped a viewer's bridge: ") + error.what());
        return std::nullopt;
    }
}

}  // namespace SuggestionReader
