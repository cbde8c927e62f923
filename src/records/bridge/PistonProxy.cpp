/*
 * Stores a piston's slider and converts old slider values while the record passes through the
 * archive.
 */
#include "records/bridge/PistonProxy.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "records/RecordArchive.h"

void PistonProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_NormalizedValue, m_NodeA_Guid, m_NodeB_Guid, m_Guid);
    if (archive.Before(8)) m_NormalizedValue = FixupNormalizedValue(m_NormalizedValue);
}

float PistonProxy::FixupNormalizedValue(float value) {
    if (value < 0.25f) return engine::Lerp(1.0f, 0.5f, value * 4.0f);
    if (value > 0.75f) return engine::Lerp(0.5f, 1.0f, (value - 0.75f) * 4.0f);
    return engine::Lerp(0.0f, 0.5f, std::fabs(value - 0.5f) * 4.0f);
}

FIELDS_OF(PistonProxy, m_NormalizedValue, m_NodeA_Guid, m_NodeB_Guid, m_Guid)
