/*
 * Names the camera's three fields for the JSON form; no binary form is defined here.
 */
#include "records/level/SandboxCustomCameraProxy.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(SandboxCustomCameraProxy, m_Pos, m_Rot, m_OrthographicSize)
