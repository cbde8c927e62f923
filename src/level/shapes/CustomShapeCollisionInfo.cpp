/*
 * Builds the physics body of a shape from its outline in world coordinates. The outline is made to
 * run clockwise, then becomes the polygons of a new body on a layer chosen by the shape's
 * collision flags. For a run, a dynamic body also gets its mass, an axle if there is a pin, and a
 * link to the node of each anchor. The build mode uses the same path but only takes the polygons.
 */
#include "level/shapes/CustomShapeCollisionInfo.h"

#include <algorithm>
#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "level/shapes/CustomShape.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/SplineToPolygonCollider.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/WheelJoint.h"
#include "physics/math/Geometry.h"

namespace KeloPhysics::Scene {

using engine::SceneObject;
using Kelo::Geometry::WindingDirection;

FIELDS_OF(CustomShapeCollisionInfo)

namespace {

constexpr float MinMass = 0.1f;
constexpr float TorquePerStrength = 40.0f;  // the strength of a pin's motor is in the editor's units

Layer LayerOf(const CustomShape& shape, bool isDynamic) {
    using enum Layer;
    struct Choice {
        Layer dynamic, fixed;
    };
    // Indexed by what the shape collides with: nodes, roads, split joints.
    static constexpr Choice choices[2][2][2] = {
        {{{CustomShape, Fixed_CustomShape}, {CustomShape, Fixed_CustomShape}},
         {{CustomShape_vsRoad, Fixed_CustomShape_vsRoad},
          {CustomShape_vsRoadAndSplitRoad, Fixed_CustomShape_vsRoadAndSplitRoad}}},
        {{{CustomShape_vsNode, Fixed_CustomShape_vsNode},
          {CustomShape_vsNodeAndSplitNode, Fixed_CustomShape_vsNodeAndSplitNode}},
         {{CustomShape_vsNodeAndRoad, Fixed_CustomShape_vsNodeAndRoad},
          {CustomShape_vsNodeAndRoadAndSplitNodeAndRoad,
           Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad}}}};
    // With nodes on and the other two off this is choices[1][0][0], so CustomShape_vsNode or its
    // fixed counterpart. If nodes and roads are both off, the flag for split joints makes no
    // difference.
    const Choice& choice =
        choices[shape.m_CollidesWithNodes][shape.m_CollidesWithRoad][shape.m_CollidesWithSplitNodes];
    return isDynamic ? choice.dynamic : choice.fixed;
}

}  // namespace

SceneObject* CustomShapeCollisionInfo::OnAddedToWorld() {
    CustomShape& shape = *Object().Get<CustomShape>();
    // A single pin is an axle. Two pins hold the shape still.
    const bool isDynamic = shape.m_Pins.size() < 2;
    SceneObject* body = CreateRigidBodyInPhysics(isDynamic);
    // Activated here and not in CreateRigidBodyInPhysics, because the build mode calls that, too,
    // and only wants the polygons.
    if (body) body->SetActive(true);
    if (!body || !isDynamic) return body;
    // AddPin uses a mass of 0 for a body that stays in place, so a dynamic one gets at least
    // MinMass.
    body->Get<Rigidbody>()->_mass = std::max(MinMass, shape.m_Mass);
    if (!shape.m_Pins.empty()) AddPin(*body, shape);
    AddAnchors(*body, shape);
    // From now on CustomShape::UpdateManual moves the shape along with this body.
    shape.m_PhysicsBodyIfDynamic = body->Get<Rigidbody>();
    return body;
}

void CustomShapeCollisionInfo::AddPin(SceneObject& body, const CustomShape& shape) {
    // The axle needs a second body to hold on to, which has no mass and stays in place.
    Rigidbody& fixedBody = SceneObject::Make("Fixed RB for Joint").Add<Rigidbody>([](Rigidbody& rigidbody) {
        rigidbody._mass = 0.0f;
    });
    body.Add<WheelJoint>([&](WheelJoint& joint) {
        joint.autoConfigureThisAnchor = true;
        joint.connectedBody = &fixedBody;
        joint.connectedAnchor = Vec2(shape.m_Pins.front()->GetTransform().Position());
        // Only leaves the lambda: the joint remains, without a motor, and the shape turns freely
        // around the pin.
        if (shape.m_PinMotorStrength == 0.0f) return;
        joint.enableMotor = joint.useSimpleVelocityMotor = true;
        // The sign of the strength is dropped, as the direction comes from the velocity alone. A
        // strength of -0.5 gives a torque of 20, and a target velocity of 90 is passed on as -90.
        joint.maxMotorTorque = std::fabs(shape.m_PinMotorStrength) * TorquePerStrength;
        joint.targetMotorVelocity = -shape.m_PinTargetVelocity;
    });
}

void CustomShapeCollisionInfo::AddAnchors(SceneObject& body, const CustomShape& shape) {
    for (const CustomShapeAnchor* anchor : shape.m_Anchors) {
        const BridgeJoint* bridgeJoint =
            anchor ? BridgeJoints::FindByGuid(anchor->m_BridgeJointGuid) : nullptr;
        Node* node = bridgeJoint ? bridgeJoint->m_PhysicsNode.Get() : nullptr;
        // Added even if no node was found, so the body has one such joint for each entry in
        // m_Anchors.
        body.Add<DynamicAnchorJoint>([node](DynamicAnchorJoint& joint) { joint.connectedNode = node; });
        if (!node) continue;
        // The node was fixed until now and has to become movable, so that the shape can carry it
        // along. Its handle must already exist at this point.
        node->define.isKinematic = false;
        node->handle->SetKinematic(false);
        node->handle->isSplittableAnchor = true;
    }
}

std::vector<PolygonShape> CustomShapeCollisionInfo::CreatePolygonShapes_ForBuildMode() {
    // Asks for the fixed variant whatever the number of pins, since only the geometry matters
    // here. The object is null if the outline is invalid.
    return SplineToPolygonCollider::ExtractPolygonShapes(CreateRigidBodyInPhysics(false));
}

SceneObject* CustomShapeCollisionInfo::CreateRigidBodyInPhysics(bool isDynamic) {
    const CustomShape& shape = *Object().Get<CustomShape>();
    const std::vector<engine::Vector2> vertices = shape.GetVerticesInWorldSpace();
    return CreateRigidBodyWithShape(Object(), {vertices.begin(), vertices.end()}, LayerOf(shape, isDynamic));
}

SceneObject* CustomShapeCollisionInfo::CreateRigidBodyWithShape(const engine::SceneObject& owner,
                                                                std::vector<Vec2> pointsInWorld,
                                                                Layer collisionLayer) {
    // The points were passed by value, so reversing them doesn't affect the caller's list.
    if (!VerifyAndFixVerts(pointsInWorld)) {
        engine::LogWarning("Can't build Custom Shape from given vertices.");
        return nullptr;
    }
    SceneObject& body = SplineToPolygonCollider::MakeBody("RB CustomShape", owner, false);
    // UpdateManual copies the body's rotation to the shape. Without this line a turned shape would
    // lose its rotation when the run starts.
    body.transform.SetRotation(owner.transform.Rotation());
    SplineToPolygonCollider::AddOutline(body, collisionLayer, pointsInWorld);
    return &body;
}

bool CustomShapeCollisionInfo::VerifyAndFixVerts(std::vector<Vec2>& pointsInWorld) {
    const WindingDirection direction = Kelo::Geometry::GetWindingDirection(pointsInWorld);
    // For example (0, 0), (1, 0), (1, 1) runs counterclockwise and becomes (1, 1), (1, 0), (0, 0).
    // An invalid outline is left as it is.
    if (direction == WindingDirection::CounterClockWise) std::ranges::reverse(pointsInWorld);
    return direction != WindingDirection::Invalid;
}

}  // namespace KeloPhysics::Scene
