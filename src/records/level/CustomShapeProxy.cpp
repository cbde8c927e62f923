/*
 * Stores a drawn shape and keeps levels of many older versions readable. Each version check must
 * match what that version wrote at this place, since the bytes carry no field names; fields that a
 * version lacks keep their defaults.
 */
#include "records/level/CustomShapeProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

namespace {

// The z coordinate of a pin, between the bridge and its front railing.
constexpr float StaticPinDepth = -1.348f;

}  // namespace

void CustomShapeProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Rot, m_Scale);
    if (archive.Since(21)) archive(m_Flipped);
    archive(m_Dynamic, m_CollidesWithRoad, m_CollidesWithNodes);
    if (archive.Since(25)) archive(m_CollidesWithSplitNodes);
    archive(m_RotationDegrees);
    if (archive.Before(10)) {
        archive.Discard<int32_t>();
        archive.Discard<float>();
    }
    if (archive.Since(10)) archive(m_Color);
    // Version 10 also has a float here, but it is not used as the mass. Such shapes keep
    // DEFAULT_MASS, 40.
    if (archive.Since(11)) {
        archive(m_Mass);
    } else if (archive.Since(10)) {
        archive.Discard<float>();
    }
    if (archive.Since(14)) archive(m_Bounciness);
    if (archive.Since(24)) archive(m_PinMotorStrength, m_PinTargetVelocity);
    archive(m_PointsLocalSpace, m_StaticPins, m_DynamicAnchorGuids);
    // Whatever depth was saved, pins end up in the same plane; only their x and y count.
    if (archive.IsReading()) {
        for (engine::Vector3& pin : m_StaticPins) pin.z = StaticPinDepth;
    }
}

FIELDS_OF(CustomShapeProxy, m_Pos, m_Rot, m_Scale, m_Dynamic, m_CollidesWithRoad, m_CollidesWithNodes,
          m_CollidesWithSplitNodes, m_Flipped, m_RotationDegrees, m_Mass, m_Bounciness, m_PinMotorStrength,
          m_PinTargetVelocity, m_Color, m_PointsLocalSpace, m_StaticPins, m_DynamicAnchorGuids)
