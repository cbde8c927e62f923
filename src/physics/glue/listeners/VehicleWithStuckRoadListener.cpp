/*
 * Looks for road pieces squeezed between the watched bodies and breaks them. The bodies report
 * contacts straight to this listener, without UberCollisionListener, and the base class keeps the
 * normal and distance of each touching point in datas. Process, run after the world's fixed
 * update, copies the points on roads into lists and tests them in pairs for each piece.
 */
#include "physics/glue/listeners/VehicleWithStuckRoadListener.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::EdgePtr;

FIELDS_OF_DERIVED(VehicleWithStuckRoadListener, TemplateForAudioListener)

void VehicleWithStuckRoadListener::Watch(std::vector<engine::Ref<Rigidbody>> bodies) {
    // The old bodies must drop this listener before the list is replaced, since Unregister finds
    // them through it.
    if (IsActiveAndEnabled()) Unregister();
    m_AllBodies = std::move(bodies);
    if (IsActiveAndEnabled()) Register();
}

void VehicleWithStuckRoadListener::Register() {
    World* world = World::instance();
    if (!world || !world->areEdgesBreakable) return;
    for (Rigidbody* body : m_AllBodies)
        if (body) body->collisionListeners.push_back(this);
    world->worldListeners.push_back(this);
}

void VehicleWithStuckRoadListener::Unregister() {
    for (Rigidbody* body : m_AllBodies)
        if (body) std::erase(body->collisionListeners, this);
    if (World* world = World::instance()) std::erase(world->worldListeners, this);
    // Exits of the current contacts no longer arrive here, so the entries are dropped now.
    VerifyReset();
}

void VehicleWithStuckRoadListener::Process() {
    CollectRoadContacts();
    for (const auto& road : m_Roads)
        if (road) BreakIfPinched(*road);
}

void VehicleWithStuckRoadListener::CollectRoadContacts() {
    m_Roads.clear();
    m_RoadContacts.clear();
    for (const auto& [name, data] : datas) {
        const bool isRoad =
            data.otherLayer == Layer::RoadEdge || data.otherLayer == Layer::RoadEdgeConnectedToSplitNode;
        if (!isRoad || !data.otherObject) continue;
        if (std::ranges::find(m_Roads, data.otherObject) == m_Roads.end())
            m_Roads.push_back(data.otherObject);
        for (const ContactData::Point& point : data.points)
            if (point.normalAndDistance.normal != Vec2::zero)
                m_RoadContacts.push_back({data.otherObject, point.normalAndDistance});
    }
}

namespace {

// Whether two points press on a road piece from opposite sides, and so deep that it doesn't fit between them.
bool IsPinched(const NormalAndDistance& a, const NormalAndDistance& b) {
    // Distances are negative where surfaces overlap. Normals (0, 1) and (0, -1) give -1, which is
    // opposite enough; with distances -0.1 and -0.08 the sum -0.18 is below -0.15, so the piece is
    // pinched, but -0.1 and -0.04 aren't enough.
    constexpr float CosineOf160Degrees = -0.9396926f;
    constexpr float MinOverlap = 0.15f;  // metres
    return Dot(a.normal, b.normal) < CosineOf160Degrees && a.distance + b.distance < -MinOverlap;
}

}  // namespace

void VehicleWithStuckRoadListener::BreakIfPinched(const engine::SceneObject& road) {
    const Edge* edge = road.Get<Edge>();
    const EdgePtr handle = edge ? edge->handle : nullptr;
    if (!handle || !handle->isAddedToWorld()) return;
    World& world = *World::instance();
    bool canRemove = false;
    for (size_t i = 0; i < m_RoadContacts.size(); i++) {
        if (m_RoadContacts[i].road != &road) continue;
        for (size_t j = i + 1; j < m_RoadContacts.size(); j++) {
            if (m_RoadContacts[j].road != &road ||
                !IsPinched(m_RoadContacts[i].point, m_RoadContacts[j].point))
                continue;
            engine::LogInfo("Breaking road inside vehicle");
            // No short circuit here: the world is asked for each pinched pair, and one yes is
            // enough to remove the piece.
            canRemove |= world.AskToBreakEdge(*handle);
        }
    }
    // The edge is tested again in case asking has already taken it out of the world.
    if (canRemove && handle->isAddedToWorld()) world.RemoveBrokenEdge(handle);
}

}  // namespace KeloPhysics
