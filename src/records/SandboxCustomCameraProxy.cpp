/*
 * Lists the three camera fields that field-based reading and writing covers.
 */
#include "records/SandboxCustomCameraProxy.h"

#include "engine/FieldValues.h"

FIELDS_OF(SandboxCustomCameraProxy, m_Pos, m_Rot, m_OrthographicSize)
