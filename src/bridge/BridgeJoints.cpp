/*
 * Finds joints by guid, and drops an entry only while it still leads to the very joint being
 * removed.
 */
#include "bridge/BridgeJoints.h"

#include "bridge/BridgeJoint.h"

BridgeJoint* BridgeJoints::FindByGuid(std::string_view guid) {
    const auto found = m_JointDictionary.find(std::string(guid));
    return found != m_JointDictionary.end() ? found->second : nullptr;
}

void BridgeJoints::RemoveFromDictionary(BridgeJoint& joint) {
    if (FindByGuid(joint.m_Guid) == &joint) m_JointDictionary.erase(joint.m_Guid);
}
