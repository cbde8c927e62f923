/*
 * Builds the truss from the game's templates, runs its physics world by hand and tells afterwards
 * whether the measurement is valid. The constructor gets the world first, then makes the nodes,
 * then the edges that refer to them. m_Joints runs parallel to m_Truss.joints, so Sag and Fault
 * compare both by index. AddCar is optional, and Fault asks about the car only if there is one.
 */
#include "bench/OurBridge.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/Edge.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"

using engine::SceneObject;
using KeloPhysics::CollisionGroup;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Node;

OurBridge::OurBridge(int numFloors)
    : m_Truss(numFloors),
      m_World(engine::MakeFromTemplate("templates/physics_world")->Get<KeloPhysics::World>()) {
    const auto road = engine::LoadAsset<EdgeMaterial>("physics/materials/road");
    const auto steel = engine::LoadAsset<EdgeMaterial>("physics/materials/steel");
    for (const Truss::Joint& joint : m_Truss.joints) {
        SceneObject& object = *engine::MakeFromTemplate("templates/bridge/physics_node");
        object.transform.SetPosition({joint.x, joint.y});
        auto* node = object.Get<Node>();
        node->define.isKinematic = joint.isAnchor;
        node->shapeDefine.enableCollision = !joint.isAnchor;
        node->shapeDefine.collisionGroup = joint.isAnchor ? CollisionGroup::Fixed : CollisionGroup::Bridge;
        // Comes after the settings in define and shapeDefine, so that they take effect. The anchor
        // flag is set on the handle afterwards.
        node->ReInit();
        node->handle->isAnchor = joint.isAnchor;
        m_Joints.emplace_back(node);
    }
    for (const Truss::Member& member : m_Truss.members) {
        auto* edge = engine::MakeFromTemplate("templates/bridge/physics_edge")->Get<Edge>();
        edge->material = member.isRoad ? road : steel;
        edge->InitBeforeStart(*m_Joints[member.from], *m_Joints[member.to]);
    }
}

OurBridge::~OurBridge() {
    engine::Scene::Clear();
}

void OurBridge::AddCar() {
    SceneObject& car = *engine::MakeFromTemplate("vehicles/compact_car/physics");
    // Truss::Length is 75 * 1.5 = 112.5, so the car starts at x = -56.25 + 3 = -53.25, just inside
    // the left end.
    car.transform.SetPosition({-0.5f * Truss::Length + 3.0f, 0.2f});
    m_Car = car.Get<KeloPhysics::Vehicle>();
}

void OurBridge::Step() {
    m_World->FixedUpdate_Manual();
}

void OurBridge::Step(int count) {
    while (count-- > 0) Step();
}

float OurBridge::Sag() const {
    float sag = 0.0f;
    for (size_t i = 0; i < m_Joints.size(); i++)
        if (m_Truss.IsDeck(i)) sag = std::max(sag, m_Truss.joints[i].y - m_Joints[i]->pos().y);
    return sag;
}

std::string OurBridge::Fault() const {
    if (m_World->edgeHandles.size() != m_Truss.members.size()) return "a member is missing";
    for (const auto& edge : m_World->edgeHandles) {
        if (edge->solverEdge().isBroken) return "a member is broken";
        if (!edge->isEnabled || edge->solverEdge().stiffness != 1.0f) return "a member is frozen";
    }
    // An anchor must not be dynamic and another joint must be, so equal values mean that the joint
    // is in the wrong state.
    for (size_t i = 0; i < m_Joints.size(); i++)
        if (m_Joints[i]->handle->isDynamic() == m_Truss.joints[i].isAnchor) return "a joint is frozen";
    // 0.4 * 112.5 = 45, which is 11.25 short of the right end. The car needs enough steps to get
    // there before this is asked.
    if (m_Car && m_Car->chassis()[0]->motion().com.x < 0.4f * Truss::Length)
        return "the car did not get across";
    return "";
}
