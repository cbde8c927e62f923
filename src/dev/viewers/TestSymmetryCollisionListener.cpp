/*
 * Keeps one record for each contact ID from enter to exit, and lets markers in the scene follow
 * its points. Enter makes the record and passes the event on to the stay handler, which places,
 * recolours or removes up to two contact markers and adds impact markers. Exit removes the contact
 * markers, and erases the record once there were as many exits as enters.
 */
#include "dev/viewers/TestSymmetryCollisionListener.h"

#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/UberCollisionListener.h"
#include "physics/world/World.h"

namespace Kelo::Physics {

FIELDS_OF(TestSymmetryCollisionListener, createObjects, alwaysEnableVisualization, contactMarkerPrefab,
          impactMarkerPrefab, restingContactMaterial, slidingContactMaterial, contactDistanceThreshold,
          impactVelocityThreshold)

namespace {

void RemoveMarker(engine::Ref<engine::SceneObject>& marker) {
    if (marker) marker->Destroy();
    marker = nullptr;
}

void RemoveMarkers(KeloPhysics::ContactData& data) {
    RemoveMarker(data.marker0);
    RemoveMarker(data.marker1);
}

}  // namespace

void TestSymmetryCollisionListener::OnKeloCollisionEnter(CollisionEvent& e) {
    const auto [entry, isNew] =
        contactData.try_emplace(e.GetContactID(), KeloPhysics::ContactData::CreateFromEvent(e));
    // The contact is already known, so its record and markers are kept and the additional enter is
    // only counted.
    if (!isNew) entry->second.debug_extraRef++;
    OnKeloCollisionStay(e);
}

void TestSymmetryCollisionListener::OnKeloCollisionStay(CollisionEvent& e) {
    const auto entry = contactData.find(e.GetContactID());
    // Without an enter there is no record, and the event is ignored.
    if (entry == contactData.end()) return;
    UpdateMarker(entry->second.marker0, e.point0, e.numPoints >= 1);
    UpdateMarker(entry->second.marker1, e.point1, e.numPoints >= 2);
    for (int i = 0; i < e.numPoints; i++) {
        const ContactPointInfo& point = e.GetPoint(i);
        // The speed along the normal is negative while the shapes approach. With a threshold of
        // 0.1, a value of -0.5 leaves a marker and -0.05 doesn't. The marker isn't stored in the
        // record, so Clear() and the exit handler don't remove it.
        if (point.isNewImpact &&
            Dot(point.normal, point.relativePointVelocityBeforeCollision) < -impactVelocityThreshold)
            MakeMarker(impactMarkerPrefab, point);
    }
}

void TestSymmetryCollisionListener::OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b,
                                                        ReceivingHandle receivingHandle, CollisionCache&) {
    const auto entry = contactData.find(CollisionEvent::GetContactID(a, b, receivingHandle));
    if (entry == contactData.end()) return;
    RemoveMarkers(entry->second);
    // Two enters leave the count at 1: the first exit lowers it to 0 and keeps the record, the
    // second finds 0 and erases it.
    if (entry->second.debug_extraRef-- <= 0) contactData.erase(entry);
}

void TestSymmetryCollisionListener::Clear() {
    for (auto& [contact, data] : contactData) RemoveMarkers(data);
    contactData.clear();
}

engine::SceneObject* TestSymmetryCollisionListener::MakeMarker(const engine::SceneObject* prefab,
                                                               const ContactPointInfo& point) const {
    const bool isShown = KeloPhysics::UberCollisionListener::enableVisualization || alwaysEnableVisualization;
    // Null is a normal result here, for a missing prefab as well as for markers that are switched
    // off, so callers have to expect it.
    if (!prefab || !createObjects || !isShown) return nullptr;
    engine::SceneObject& marker =
        engine::SceneObject::Copy(*prefab, &KeloPhysics::World::instance()->Object());
    marker.transform.SetLocalPosition({point.position.x, point.position.y});
    return &marker;
}

void TestSymmetryCollisionListener::UpdateMarker(engine::Ref<engine::SceneObject>& marker,
                                                 const ContactPointInfo& point, bool exists) const {
    constexpr float SlidingSpeed = 0.1f;
    // A contact can last while its surfaces part a little, so a marker may vanish and be made
    // again within one contact.
    if (!exists || point.distance >= contactDistanceThreshold) return RemoveMarker(marker);
    if (!marker) marker = MakeMarker(contactMarkerPrefab, point);
    if (!marker) return;
    marker->transform.SetLocalPosition({point.position.x, point.position.y});
    if (auto* renderer = marker->GetBelow<engine::MeshRenderer>())
        renderer->m_Material =
            point.tangentVelocity() > SlidingSpeed ? slidingContactMaterial : restingContactMaterial;
}

}  // namespace Kelo::Physics
