/*
 * Stores a platform and brings its size to positive numbers on reading.
 */
#include "records/level/PlatformProxy.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void PlatformProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Width, m_Height, m_Flipped);
    if (archive.Before(22)) archive.Discard<int32_t>();
    if (archive.Since(22)) archive(m_Solid);
    // A saved width of -3 becomes 3; m_Flipped is not changed to match.
    if (archive.IsReading()) {
        m_Width = std::fabs(m_Width);
        m_Height = std::fabs(m_Height);
    }
}

FIELDS_OF(PlatformProxy, m_Pos, m_Width, m_Height, m_Flipped, m_Solid)
