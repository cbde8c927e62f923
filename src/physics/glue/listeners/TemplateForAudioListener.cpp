/*
 * Follows both point slots of each contact and reports when a point starts, keeps on or ceases to
 * touch. Enter creates an entry in datas, stay updates it and exit takes it out, while
 * ProcessContactData compares the touching state stored there with that of the event. EndContact
 * ends the points that still touch when a contact leaves or everything is cleared, so that derived
 * classes can stop what they began.
 */
#include "physics/glue/listeners/TemplateForAudioListener.h"

#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/UberCollisionListener.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using engine::SceneObject;
using Kelo::Math::Vec2;

FIELDS_OF(TemplateForAudioListener, contactDistanceThreshold, impactVelocityThreshold,
          slidingVelocityThreshold, trackNormals, createDebugObjects, contactMarkerTemplate,
          impactMarkerTemplate, restingContactMaterial, slidingContactMaterial)

namespace {

// Half of the largest float, so that the sum of two is finite.
constexpr float DistanceWhenApart = 1.7014117e38f;

}  // namespace

bool TemplateForAudioListener::IsImpact(const ContactPointInfo& point, float velocityThreshold) {
    return point.isNewImpact &&
           Dot(point.normal, point.relativePointVelocityBeforeCollision) < -velocityThreshold;
}

SceneObject* TemplateForAudioListener::PlaceMarker(const SceneObject* marker, Vec2 position) {
    World* world = World::instance();
    if (!marker || !world) return nullptr;
    SceneObject& made = SceneObject::Copy(*marker, &world->Object());
    made.transform.SetLocalPosition({position.x, position.y});
    return &made;
}

void TemplateForAudioListener::Enabled() {
    UberCollisionListener::Register(*this);
}

void TemplateForAudioListener::Disabled() {
    // No exits arrive after this, so Clear has to end the remaining contacts.
    UberCollisionListener::Unregister(*this);
    Clear();
}

void TemplateForAudioListener::OnKeloCollisionEnter(CollisionEvent& e) {
    // A second enter for a contact already followed changes nothing, so its points keep their
    // state.
    const auto [entry, isNew] = datas.try_emplace(e.GetContactID());
    if (!isNew) return;
    entry->second = ContactData::CreateFromEvent(e);
    ProcessContactData(entry->second, e);
}

void TemplateForAudioListener::OnKeloCollisionStay(CollisionEvent& e) {
    // After Clear, a contact that lasts has no entry, and its stays are ignored until it enters
    // again.
    const auto entry = datas.find(e.GetContactID());
    if (entry != datas.end()) ProcessContactData(entry->second, e);
}

void TemplateForAudioListener::OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a,
                                                   Kelo::Physics::ShapeHandleIndex b,
                                                   Kelo::Physics::ReceivingHandle receivingHandle,
                                                   Kelo::Physics::CollisionCache&) {
    // The entry is out of the map before the virtual functions run, and lives on in the local
    // handle.
    auto ended = datas.extract(CollisionEvent::GetContactID(a, b, receivingHandle));
    if (ended) EndContact(ended.mapped());
}

void TemplateForAudioListener::ProcessContactData(ContactData& data, CollisionEvent& e) {
    // Both slots are visited even if the event has one point, so that a point which has vanished
    // gets its exit.
    for (int i = 0; i < 2; i++) {
        ContactPointInfo& point = e.GetPoint(i);
        const bool isThere = i < e.numPoints;
        const bool wasInTouch = data.points[i].isInTouch;
        const bool isInTouch = isThere && point.distance < contactDistanceThreshold;
        data.points[i].isInTouch = isInTouch;
        if (isInTouch && !wasInTouch) OnTouchingPointEnter(data, i, point);
        if (isInTouch && wasInTouch) OnTouchingPointStay(data, i, point);
        if (!isInTouch && wasInTouch) OnTouchingPointExit(data, i);
        // An impact doesn't need a touching point: a new point farther off than
        // contactDistanceThreshold counts too.
        if (isThere && IsImpact(point, impactVelocityThreshold)) OnImpact(data, i, point);
    }
}

void TemplateForAudioListener::EndContact(ContactData& data) {
    for (int i = 0; i < 2; i++)
        if (data.points[i].isInTouch) OnTouchingPointExit(data, i);
    // OnTouchingPointExit above clears userData itself; this destroys what an override has left
    // there.
    for (ContactData::Point& point : data.points)
        if (point.userData) point.userData->Destroy();
}

void TemplateForAudioListener::Clear() {
    // datas is already empty while the contacts end, so functions called from EndContact can
    // change it without disturbing this loop.
    for (auto ended = std::exchange(datas, {}); auto& [name, data] : ended) EndContact(data);
}

void TemplateForAudioListener::OnImpact(ContactData&, int, ContactPointInfo& point) {
    if (createDebugObjects) PlaceMarker(impactMarkerTemplate, point.position);
}

void TemplateForAudioListener::OnTouchingPointEnter(ContactData& data, int pointIdx,
                                                    ContactPointInfo& point) {
    if (createDebugObjects)
        data.points[pointIdx].userData = PlaceMarker(contactMarkerTemplate, point.position);
    OnTouchingPointStay(data, pointIdx, point);
}

void TemplateForAudioListener::OnTouchingPointStay(ContactData& data, int pointIdx, ContactPointInfo& point) {
    if (SceneObject* marker = data.points[pointIdx].userData) {
        marker->transform.SetLocalPosition({point.position.x, point.position.y});
        if (auto* renderer = marker->GetBelow<engine::MeshRenderer>())
            renderer->m_Material = point.tangentVelocity() > slidingVelocityThreshold
                                       ? slidingContactMaterial
                                       : restingContactMaterial;
    }
    if (trackNormals) data.SetNormal(pointIdx, point.normal, point.distance);
}

void TemplateForAudioListener::OnTouchingPointExit(ContactData& data, int pointIdx) {
    ContactData::Point& point = data.points[pointIdx];
    if (point.userData) point.userData->Destroy();
    point.userData = nullptr;
    // A zero normal marks a point that doesn't touch; VehicleWithStuckRoadListener skips those.
    if (trackNormals) data.SetNormal(pointIdx, {}, DistanceWhenApart);
}

}  // namespace KeloPhysics
