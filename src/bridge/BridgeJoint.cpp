/*
 * Takes a joint out of both joint collections when its component is destroyed.
 */
#include "bridge/BridgeJoint.h"

#include <algorithm>

#include "bridge/BridgeJoints.h"
#include "engine/FieldValues.h"

FIELDS_OF(BridgeJoint, m_Guid)

void BridgeJoint::Created() {}

void BridgeJoint::Destroyed() {
    BridgeJoints::RemoveFromDictionary(*this);
    std::erase(BridgeJoints::m_Joints, this);
}
