#include "level/shapes/CustomShape.h"

#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/MeshRenderer.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "level/shapes/CustomShapes.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/Rigidbody.h"

using engine::Vector3;

FIELDS_OF(CustomShape, m_MeshRenderer, m_PolygonCollider2D, m_VertsParent, m_PinsParent, m_AnchorsParent,
          m_CollidesWithRoad, m_CollidesWithNodes, m_CollidesWithSplitNodes)

void CustomShape::Created() {
    LevelObject::Created();
    m_CollisionInfo = Object().GetBelow<KeloPhysics::Scene::CustomShapeCollisionInfo>(true);
    m_Mass = CustomShapes::DEFAULT_MASS;
    m_Bounciness = CustomShapes::DEFAULT_BOUNCINESS;
    m_PinMotorStrength = CustomShapes::DEFAULT_PIN_MOTOR_STRENGTH;
    m_PinTargetVelocity = CustomShapes::DEFAULT_PIN_TARGET_VELOCITY;
}

void CustomShape::Destroyed() {
    CustomShapes::Unlist(this);
}

void CustomShape::SetLocalScale(Vector3 scale) {
    GetTransform().SetLocalScale(scale);
    DestroyVertsAndEdges();
    CreateVertsAndEdges();
    UpdateVisualScale();
}

void CustomShape::UpdateVisualScale() {
    const Vector3 scale = GetTransform().LocalScale();
    for (CustomShapeVert* vert : m_Verts) vert->InverseScale(scale);
    for (CustomShapeAnchor* anchor : m_Anchors) anchor->InverseScale(scale);
    for (CustomShapePin* pin : m_Pins) pin->InverseScale(scale);
}

void CustomShape::Flip(bool flipped) {
    const Vector3 scale = GetTransform().LocalScale();
    GetTransform().SetLocalScale({std::copysign(scale.x, flipped ? -1.0f : 1.0f), scale.y, scale.z});
    UpdateVisualScale();
}

void CustomShape::UpdateAfterRotation() {
    for (const CustomShapeAnchor* anchor : m_Anchors) anchor->GetTransform().SetRotation({});
}

engine::Quaternion CustomShape::RotationWithoutDrift() const {
    const engine::Quaternion now = GetTransform().Rotation(), spawn = m_SpawnRot;
    const float change = std::fabs(now.x - spawn.x) + std::fabs(now.y - spawn.y) +
                         std::fabs(now.z - spawn.z) + std::fabs(now.w - spawn.w);
    return change < 1e-6f ? spawn : now;
}

void CustomShape::UpdateSpawnTransform() {
    m_SpawnPos = GetTransform().Position();
    m_SpawnRot = RotationWithoutDrift();
}

// The anchors come along at once: after a run the bridge is built anew between them.
void CustomShape::Restore() {
    GetTransform().SetPositionAndRotation(m_SpawnPos, m_SpawnRot);
    for (const CustomShapeAnchor* anchor : m_Anchors) anchor->AttachBridgeJoint();
}

CustomShape* CustomShape::Duplicate(const engine::SceneObject* prefab, Vector3 offset) const {
    const engine::Transform& pose = GetTransform();
    CustomShape* copy = CustomShapes::CreateCustomShape(prefab, pose.Position(), pose.Rotation());
    if (!copy) return nullptr;
    copy->m_RotationDegrees = m_RotationDegrees;
    copy->m_Mass = m_Mass;
    copy->m_Bounciness = m_Bounciness;
    copy->m_PinMotorStrength = m_PinMotorStrength;
    copy->m_PinTargetVelocity = m_PinTargetVelocity;
    copy->m_Color = m_Color;
    copy->m_CollidesWithRoad = m_CollidesWithRoad;
    copy->m_CollidesWithNodes = m_CollidesWithNodes;
    copy->m_CollidesWithSplitNodes = m_CollidesWithSplitNodes;
    copy->InitializeFromPointsList(m_PolygonCollider2D->m_Points);
    copy->SetLocalScale(pose.LocalScale());
    DuplicateDynamicAnchors(*copy);
    DuplicatePins(*copy);
    copy->GetTransform().SetPosition(pose.Position() + offset);
    copy->UpdateSpawnTransform();
    copy->UpdatePolygonShapes();
    return copy;
}

void CustomShape::DuplicateDynamicAnchors(CustomShape& dest) const {
    for (const CustomShapeAnchor* anchor : m_Anchors) dest.AddAnchor(anchor->Position());
}

void CustomShape::DuplicatePins(CustomShape& dest) const {
    for (const CustomShapePin* pin : m_Pins) dest.AddPin(pin->Position());
}

void CustomShape::UpdateManual() {
    if (!m_PhysicsBodyIfDynamic) return;
    const Kelo::Math::Transform3 pose = m_PhysicsBodyIfDynamic->interpolatedTransform();
    GetTransform().SetPositionAndRotation(pose.position, pose.rotation);
    // The joints have followed their nodes already, and must not be carried the same way once more.
    for (const CustomShapeAnchor* anchor : m_Anchors) {
        const BridgeJoint* joint = anchor->FindBridgeJoint();
        if (!joint || !joint->m_PhysicsNode || !joint->m_PhysicsNode->isAddedToWorld()) continue;
        const Kelo::Math::Vec2 position = joint->m_PhysicsNode->smoothPos();
        joint->GetTransform().SetPosition({position.x, position.y});
    }
}

void CustomShape::EndSimulation() {
    if (m_PhysicsBodyIfDynamic) m_PhysicsBodyIfDynamic->Object().Destroy();
    m_PhysicsBodyIfDynamic = nullptr;
}
