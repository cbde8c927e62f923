/*
 * Copies the active joints and their positions once, then answers searches through PlaceIndex. The
 * two lists run in parallel, so a number found in m_Places is also an index into m_Joints.
 */
#include "bridge/joints/JointIndex.h"

#include <iterator>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"

namespace {

std::vector<BridgeJoint*> ActiveJoints() {
    std::vector<BridgeJoint*> joints;
    std::ranges::copy_if(BridgeJoints::m_Joints, std::back_inserter(joints), &BridgeJoint::IsActive);
    return joints;
}

std::vector<engine::Vector2> PlacesOf(const std::vector<BridgeJoint*>& joints) {
    std::vector<engine::Vector2> places;
    places.reserve(joints.size());
    for (const BridgeJoint* joint : joints) places.push_back(joint->Position().XY());
    return places;
}

}  // namespace

// m_Places is built from m_Joints, so m_Joints must stay declared first in the class.
JointIndex::JointIndex() : m_Joints(ActiveJoints()), m_Places(PlacesOf(m_Joints)) {}

BridgeJoint* JointIndex::FindClosestJointWithin(engine::Vector2 point, float distance) const {
    const auto number = m_Places.FindWithin(point, distance, [](size_t) { return true; });
    return number ? m_Joints[*number] : nullptr;
}

std::vector<std::pair<BridgeJoint*, BridgeJoint*>> JointIndex::FindTwins() const {
    std::vector<std::pair<BridgeJoint*, BridgeJoint*>> twins;
    for (size_t i = 0; i < m_Joints.size(); i++) {
        // Refusing each hit keeps the search from narrowing its distance, so it visits all places
        // in range. For joints 0, 1 and 2 in one place, `number > i` yields (0, 1), (0, 2) and (1,
        // 2).
        const auto note = [&](size_t number) {
            if (number > i) twins.emplace_back(m_Joints[i], m_Joints[number]);
            return false;  // goes on to the next one
        };
        m_Places.FindWithin(m_Joints[i]->Position().XY(), BridgeJoints::SAME_PLACE, note);
    }
    return twins;
}
