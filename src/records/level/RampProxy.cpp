/*
 * Stores a ramp's curve, legs and deck points across several level versions.
 */
#include "records/level/RampProxy.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void RampProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_ControlPoints, m_Height, m_NumSegments, m_SplineType, m_FlippedVertical,
            m_FlippedHorizontal);
    if (archive.Before(22)) archive.Discard<int32_t>();
    // Version 22 has m_Solid but not m_HideLegs. From 23 on, m_HideLegs comes first, so these two
    // lines must keep their order.
    if (archive.Since(23)) archive(m_HideLegs);
    if (archive.Since(22)) archive(m_Solid);
    if (archive.Since(13)) archive(m_LinePoints);
    if (archive.IsReading()) m_Height = std::fabs(m_Height);
}

FIELDS_OF(RampProxy, m_Pos, m_ControlPoints, m_Height, m_NumSegments, m_SplineType, m_FlippedVertical,
          m_FlippedHorizontal, m_HideLegs, m_Solid, m_LinePoints)
