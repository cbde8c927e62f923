/*
 * Takes a snapshot of the active joints and searches it through SpatialIndex. Both lists share one
 * order, so an index from m_Positions leads straight to the joint. Later moves don't reach the
 * stored positions, so a new index is needed after them.
 */
#include "bridge/joints/JointSpatialIndex.h"

#include <iterator>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"

namespace {

std::vector<BridgeJoint*> ActiveJoints() {
    std::vector<BridgeJoint*> joints;
    std::ranges::copy_if(BridgeJoints::m_Joints, std::back_inserter(joints), &BridgeJoint::IsActive);
    return joints;
}

std::vector<engine::Vector2> PositionsOf(const std::vector<BridgeJoint*>& joints) {
    std::vector<engine::Vector2> positions;
    positions.reserve(joints.size());
    for (const BridgeJoint* joint : joints) positions.push_back(joint->Position().XY());
    return positions;
}

}  // namespace

// Members are initialised in the order of their declaration, and m_Positions needs a finished
// m_Joints.
JointSpatialIndex::JointSpatialIndex() : m_Joints(ActiveJoints()), m_Positions(PositionsOf(m_Joints)) {}

BridgeJoint* JointSpatialIndex::FindClosestJointWithin(engine::Vector2 point, float distance) const {
    const auto index = m_Positions.FindWithin(point, distance, [](size_t) { return true; });
    return index ? m_Joints[*index] : nullptr;
}

std::vector<std::pair<BridgeJoint*, BridgeJoint*>> JointSpatialIndex::FindCoincidentJoints() const {
    std::vector<std::pair<BridgeJoint*, BridgeJoint*>> pairs;
    for (size_t i = 0; i < m_Joints.size(); i++) {
        const auto add = [&](size_t index) {
            // Each joint also finds itself, and each pair turns up from both sides. Keeping only
            // higher indices drops the first and leaves one of the second.
            if (index > i) pairs.emplace_back(m_Joints[i], m_Joints[index]);
            return false;  // goes on to the next one
        };
        m_Positions.FindWithin(m_Joints[i]->Position().XY(), BridgeJoints::COINCIDENT_DISTANCE, add);
    }
    return pairs;
}
