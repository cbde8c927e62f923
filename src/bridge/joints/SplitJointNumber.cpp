/*
 * Passes the part that a SplitJointNumber marks to FIELDS_OF.
 */
#include "bridge/joints/SplitJointNumber.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(SplitJointNumber, m_SplitJointPart)
