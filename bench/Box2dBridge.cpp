/*
 * Builds the bench's truss as Box2D bodies and joints, steps it, and reports how far the deck
 * hangs down. The constructor first spreads the members' masses over their joints, then makes the
 * bodies, then links them, since a link needs both of its bodies. m_Joints keeps the order of
 * m_Truss.joints, so one index serves both; Sag relies on that when it compares a body with its
 * planned height.
 */
#include "bench/Box2dBridge.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Content.h"
#include "physics/bodies/EdgeMaterial.h"

Box2dBridge::Box2dBridge(int numFloors) : m_Truss(numFloors) {
    using KeloPhysics::EdgeMaterial;
    const float road = engine::LoadAsset<EdgeMaterial>("physics/materials/road")->massPerMeter;
    const float steel = engine::LoadAsset<EdgeMaterial>("physics/materials/steel")->massPerMeter;
    // Each joint has half of the mass of its members, as in the game.
    std::vector<float> masses(m_Truss.joints.size());
    for (const Truss::Member& member : m_Truss.members) {
        const Truss::Joint& from = m_Truss.joints[member.from];
        const Truss::Joint& to = m_Truss.joints[member.to];
        const float mass = (member.isRoad ? road : steel) * std::hypot(to.x - from.x, to.y - from.y);
        masses[member.from] += 0.5f * mass;
        masses[member.to] += 0.5f * mass;
    }

    m_World.SetAllowSleeping(false);
    b2CircleShape circle;
    circle.m_radius = 0.12f;
    for (size_t i = 0; i < masses.size(); i++) {
        const Truss::Joint& joint = m_Truss.joints[i];
        b2BodyDef body;
        body.type = joint.isAnchor ? b2_staticBody : b2_dynamicBody;
        body.position.Set(joint.x, joint.y);
        b2FixtureDef fixture;
        fixture.shape = &circle;
        // A fixture's mass is density times area, so dividing by the circle's area gives the body
        // masses[i], whatever the radius is. Anchors are static, and there the density has no
        // effect.
        fixture.density = masses[i] / (b2_pi * circle.m_radius * circle.m_radius);
        fixture.filter.maskBits = 0;  // joints don't collide
        m_Joints.push_back(m_World.CreateBody(&body));
        m_Joints.back()->CreateFixture(&fixture);
    }
    for (const Truss::Member& member : m_Truss.members) {
        b2Body* from = m_Joints[member.from];
        b2Body* to = m_Joints[member.to];
        b2DistanceJointDef rigid;
        // Takes the rest length from where the bodies are now, so they must already be in place.
        rigid.Initialize(from, to, from->GetPosition(), to->GetPosition());
        m_World.CreateJoint(&rigid);
    }
}

void Box2dBridge::Step() {
    m_World.Step(1.0f / 60.0f, NumIterations, 2);
}

float Box2dBridge::Sag() const {
    float sag = 0.0f;
    for (size_t i = 0; i < m_Joints.size(); i++)
        if (m_Truss.IsDeck(i)) sag = std::max(sag, m_Truss.joints[i].y - m_Joints[i]->GetPosition().y);
    return sag;
}

std::string Box2dBridge::Fault() const {
    if (m_World.GetJointCount() != static_cast<int>(m_Truss.members.size())) return "a member is missing";
    for (const b2Body* joint : m_Joints)
        if (!joint->IsAwake() && joint->GetType() == b2_dynamicBody) return "a joint is asleep";
    return "";
}
