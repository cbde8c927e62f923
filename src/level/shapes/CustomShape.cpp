/*
 * Holds the pose and settings of a shape and keeps its handles, joints and collision polygons in
 * step with them. During a run a dynamic shape follows its physics body, and Restore later brings
 * it back to the spawn pose. Edits therefore have to end with UpdateSpawnTransform, or the next
 * Restore undoes them. Handles are children of the shape and move with it, which decides the order
 * of many steps here.
 */
#include "level/shapes/CustomShape.h"

#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/MeshRenderer.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "level/shapes/CustomShapes.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/Rigidbody.h"

using engine::Clamp;
using engine::Vector3;

FIELDS_OF(CustomShape, m_MeshRenderer, m_DrawingRenderer, m_PolygonCollider2D, m_VertsParent, m_PinsParent,
          m_AnchorsParent, m_CollidesWithRoad, m_CollidesWithNodes, m_CollidesWithSplitNodes)

void CustomShape::Created() {
    LevelObject::Created();
    m_CollisionInfo = Object().GetBelow<KeloPhysics::Scene::CustomShapeCollisionInfo>(engine::InactiveToo);
    m_Mass = CustomShapes::DEFAULT_MASS;
    m_Bounciness = CustomShapes::DEFAULT_BOUNCINESS;
    m_PinMotorStrength = CustomShapes::DEFAULT_PIN_MOTOR_STRENGTH;
    m_PinTargetVelocity = CustomShapes::DEFAULT_PIN_TARGET_VELOCITY;
}

void CustomShape::Destroyed() {
    CustomShapes::Unregister(this);
}

void CustomShape::SetMass(float mass) {
    m_Mass = Clamp(mass, CustomShapes::MIN_MASS, CustomShapes::MAX_MASS);
}

void CustomShape::SetBounciness(float bounciness) {
    m_Bounciness = Clamp(bounciness, 0.0f, 1.0f);
}

void CustomShape::SetPinMotorStrength(float strength) {
    m_PinMotorStrength = Clamp(strength, 0.0f, CustomShapes::MAX_PIN_MOTOR_STRENGTH);
}

// The sign gives the direction of turning, so the limit applies on both sides of zero.
void CustomShape::SetPinTargetVelocity(float velocity) {
    constexpr float Max = CustomShapes::MAX_PIN_TARGET_VELOCITY;
    m_PinTargetVelocity = Clamp(velocity, -Max, Max);
}

void CustomShape::SetScale(float scale) {
    scale = Clamp(scale, MIN_NORMALIZED_SCALE_CUSTOM_SHAPE, MAX_NORMALIZED_SCALE_CUSTOM_SHAPE);
    const Vector3 before = GetTransform().LocalScale();
    // Takes only the sign from the old x. A scale of 3 turns (-2, 2, 1) into (-3, 3, 1).
    GetTransform().SetLocalScale({std::copysign(scale, before.x), scale, before.z});
    UpdateVisualScale();
    // The polygons are in world coordinates, so they are out of date after any change of the
    // scale.
    UpdatePolygonShapes();
}

void CustomShape::UpdateVisualScale() {
    const Vector3 scale = GetTransform().LocalScale();
    for (CustomShapeVert* vert : m_Verts) vert->InverseScale(scale);
    for (CustomShapeAnchor* anchor : m_Anchors) anchor->InverseScale(scale);
    for (CustomShapePin* pin : m_Pins) pin->InverseScale(scale);
}

void CustomShape::Flip(bool flipped) {
    const Vector3 scale = GetTransform().LocalScale();
    // Sets the state and doesn't toggle it: with `flipped` true, an x of 2 or -2 gives -2. A
    // second call with the same value changes nothing.
    GetTransform().SetLocalScale({std::copysign(scale.x, flipped ? -1.0f : 1.0f), scale.y, scale.z});
    UpdateVisualScale();
    UpdateAfterRotation();  // mirroring a turned shape turns its handles
}

void CustomShape::UpdateAfterRotation() {
    for (const CustomShapeAnchor* anchor : m_Anchors) anchor->GetTransform().SetRotation({});
    for (const CustomShapePin* pin : m_Pins) pin->GetTransform().SetRotation({});
}

engine::Quaternion CustomShape::RotationWithoutDrift() const {
    const engine::Quaternion now = GetTransform().Rotation(), spawn = m_SpawnRot;
    // A quaternion and its negative are the same rotation but count as different here. The current
    // one is then returned, which still describes the right rotation.
    const float change = std::fabs(now.x - spawn.x) + std::fabs(now.y - spawn.y) +
                         std::fabs(now.z - spawn.z) + std::fabs(now.w - spawn.w);
    return change < 1e-6f ? spawn : now;
}

void CustomShape::UpdateSpawnTransform() {
    m_SpawnPos = GetTransform().Position();
    // Compares with the old m_SpawnRot before replacing it, so repeated calls without a real turn
    // keep exactly the same numbers.
    m_SpawnRot = RotationWithoutDrift();
}

// Also puts the anchors back, because the bridge will next be rebuilt between them.
void CustomShape::Restore() {
    // The shape has to move first, because its anchors move with it and the joints are then put on
    // them.
    GetTransform().SetPositionAndRotation(m_SpawnPos, m_SpawnRot);
    for (const CustomShapeAnchor* anchor : m_Anchors) anchor->AttachBridgeJoint();
}

void CustomShape::RemoveDrift() {
    const CustomShapeProxy record = CustomShapes::MakeProxy(*this);
    // Uses the same index for both lists, so the record must have one position per pin, in the
    // order of m_Pins.
    for (size_t i = 0; i < m_Pins.size(); i++) m_Pins[i]->m_PlacedAt = record.m_StaticPins[i];
    for (const CustomShapeAnchor* anchor : m_Anchors)
        if (BridgeJoint* joint = anchor->FindBridgeJoint())
            joint->m_BuildPos = BridgeJoints::MakeProxy(*joint).m_Pos;
    // Must precede Restore, which would otherwise return the shape to the pose it had before the
    // edit.
    UpdateSpawnTransform();
    Restore();
    // Restore may have moved the shape and with it the pins and anchors, so their exact positions
    // are set last. The joints are children of the anchors by now and move along.
    for (const CustomShapePin* pin : m_Pins) pin->GetTransform().SetPosition(pin->m_PlacedAt);
    for (const CustomShapeAnchor* anchor : m_Anchors)
        if (const BridgeJoint* joint = anchor->FindBridgeJoint())
            anchor->GetTransform().SetPosition(joint->m_BuildPos);
}

CustomShape* CustomShape::Duplicate(const engine::SceneObject* prefab, Vector3 offset) const {
    CustomShapeProxy record = CustomShapes::MakeProxy(*this);
    record.m_DynamicAnchorGuids.clear();  // the copy gets joints of its own
    CustomShape* copy = CustomShapes::CreateCustomShape(prefab, record.m_Pos, record.m_Rot);
    if (!copy) return nullptr;
    CustomShapes::ApplyProxyToCustomShape(*copy, record);
    // The copy still lies exactly on the original here, so the anchors can be added at the
    // original's world positions. With an offset of 1 in x, an anchor at x = 3 is added at 3 and
    // then moves to 4 together with the copy.
    DuplicateDynamicAnchors(*copy);
    copy->GetTransform().SetPosition(record.m_Pos + offset);
    // Saved after the move, or Restore would put the copy back onto the original.
    copy->UpdateSpawnTransform();
    copy->UpdatePolygonShapes();
    return copy;
}

void CustomShape::DuplicateDynamicAnchors(CustomShape& dest) const {
    for (const CustomShapeAnchor* anchor : m_Anchors) dest.AddAnchor(anchor->Position());
}

void CustomShape::UpdateManual() {
    // A fixed shape has no such body and simply stays where it is.
    if (!m_PhysicsBodyIfDynamic) return;
    const Kelo::Math::Transform3 pose = m_PhysicsBodyIfDynamic->interpolatedTransform();
    GetTransform().SetPositionAndRotation(pose.position, pose.rotation);
    // The joints are children of the shape's anchors, so moving the shape has moved them, too. Their real
    // positions are those of their physics nodes.
    for (const CustomShapeAnchor* anchor : m_Anchors) {
        const BridgeJoint* joint = anchor->FindBridgeJoint();
        if (!joint || !joint->m_PhysicsNode || !joint->m_PhysicsNode->isAddedToWorld()) continue;
        const Kelo::Math::Vec2 position = joint->m_PhysicsNode->smoothPos();
        joint->GetTransform().SetPosition({position.x, position.y});
    }
}

void CustomShape::EndSimulation() {
    // Leaves the shape in its last pose. Returning it to the start is the task of Restore. A
    // second call does nothing.
    if (m_PhysicsBodyIfDynamic) m_PhysicsBodyIfDynamic->Object().Destroy();
    m_PhysicsBodyIfDynamic = nullptr;
}
