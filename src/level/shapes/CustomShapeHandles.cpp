/*
 * Implements the handles by which corners, pins and anchors of a shape are shown and moved in the
 * editor. They keep their size and orientation while the shape is scaled and turned, and their
 * positions can be freed of rounding errors. An anchor also keeps track of the bridge joint that
 * sits on it, by guid and by a direct reference.
 */
#include "level/shapes/CustomShapeHandles.h"

#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/render/SpriteRenderer.h"
#include "view/GameUIBase.h"

using engine::Vector3;

FIELDS_OF(CustomShapeHandle, m_SpriteRenderer)
FIELDS_OF_DERIVED(CustomShapeVert, CustomShapeHandle)
FIELDS_OF_DERIVED(CustomShapePin, CustomShapeHandle, m_FrontMesh, m_BackMesh)
FIELDS_OF_DERIVED(CustomShapeAnchor, CustomShapeHandle, m_BridgeJointGuid)

namespace {

// Most places in a level are whole millimetres. If a shape is scaled or turned there and back, its handles
// return to exactly these.
float SnapToMillimetre(float coordinate) {
    // 1.250004 becomes 1.25, but 1.2503 is too far from a whole millimetre and stays.
    const float rounded = std::round(coordinate * 1000.0f) / 1000.0f;
    return std::fabs(coordinate - rounded) < 1e-5f ? rounded : coordinate;
}

}  // namespace

void CustomShapeHandle::Select() {
    m_SpriteRenderer->m_Color = GameUIBase::YellowHighlight();
}

void CustomShapeHandle::DeSelect() {
    m_SpriteRenderer->m_Color = engine::Color::White();
}

void CustomShapeHandle::InverseScale(Vector3 shapeScale) {
    // A shape scale of (-2, 4, 1) gives (-0.5, 0.25, 1), so mirroring is cancelled, too. Zero has
    // no inverse and gives 1.
    const auto inverse = [](float scale) { return scale != 0.0f ? 1.0f / scale : 1.0f; };
    GetTransform().SetLocalScale({inverse(shapeScale.x), inverse(shapeScale.y), inverse(shapeScale.z)});
}

Vector3 CustomShapeHandle::Position() const {
    return GetTransform().Position();
}

Vector3 CustomShapeHandle::WithoutDrift(Vector3 position, Vector3 placedAt) {
    // The place where the handle was put takes precedence, even if it isn't a whole millimetre.
    // Farther away, each coordinate is snapped on its own.
    if (Distance(position, placedAt) < 0.001f) return placedAt;
    return {SnapToMillimetre(position.x), SnapToMillimetre(position.y), SnapToMillimetre(position.z)};
}

void CustomShapeAnchor::SetBridgeJointGuid(std::string_view guid) {
    m_BridgeJointGuid = guid;
    // Stays null if no joint with this guid exists yet. FindBridgeJoint then searches again on
    // each call.
    m_BridgeJoint = guid.empty() ? nullptr : BridgeJoints::FindByGuid(guid);
}

// Called in every frame, so it avoids the slow search by guid.
BridgeJoint* CustomShapeAnchor::FindBridgeJoint() const {
    // A destroyed joint may have been replaced by a new one with the same guid, which the search
    // below finds.
    if (m_BridgeJoint && !m_BridgeJoint->Object().IsDestroyed()) return m_BridgeJoint;
    return m_BridgeJointGuid.empty() ? nullptr : BridgeJoints::FindByGuid(m_BridgeJointGuid);
}

void CustomShapeAnchor::AttachBridgeJoint() const {
    const BridgeJoint* joint = FindBridgeJoint();
    if (!joint) return;
    joint->Object().SetParent(&Object(), engine::SceneObject::KeepPose::InParent);
    joint->GetTransform().SetLocalPosition({});
    // Sets the rotation in the world, unlike the position, so the joint stays upright on a turned
    // shape.
    joint->GetTransform().SetRotation({});
}
