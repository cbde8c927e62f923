/*
 * Registers m_SplitJointPart as the only listed field of the component.
 */
#include "bridge/SplitJointNumber.h"

#include "engine/FieldValues.h"

FIELDS_OF(SplitJointNumber, m_SplitJointPart)
