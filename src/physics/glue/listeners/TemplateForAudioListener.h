#pragma once

#include <map>
#include <memory>

#include "foundation/Vec2Short.h"
#include "foundation/scene/SingletonBehaviour.h"
#include "physics/glue/listeners/ContactData.h"
#include "physics/world/ICollisionListener.h"

namespace engine {
struct Material;
}
namespace Kelo::Physics {
struct ContactPointInfo;
}

namespace KeloPhysics {

// The base of listeners that make sounds of contacts. This class follows each point of each contact, and
// calls a virtual function when something hits, and when a point begins, continues and ceases to touch. In
// this class, those functions only place markers for a developer.
class TemplateForAudioListener : public Common::Class::SingletonBehaviour<TemplateForAudioListener>,
                                 public ICollisionListener {
    FIELDS(TemplateForAudioListener)
    using CollisionEvent = Kelo::Physics::CollisionEvent;
    using ContactPointInfo = Kelo::Physics::ContactPointInfo;

    float contactDistanceThreshold = 0.01f;  // metres; a point touches when the surfaces are nearer than this
    float impactVelocityThreshold = 0.3f;    // metres per second; slower impacts don't count
    float slidingVelocityThreshold = 0.1f;   // metres per second; markers of faster points look different
    bool trackNormals = false;               // also remember where each point is touched from

    bool createDebugObjects = false;
    engine::Ref<engine::SceneObject> contactMarkerTemplate;
    engine::Ref<engine::SceneObject> impactMarkerTemplate;
    std::shared_ptr<const engine::Material> restingContactMaterial;
    std::shared_ptr<const engine::Material> slidingContactMaterial;

    std::map<Common::Math::Vec2Short, ContactData> datas;  // by CollisionEvent::GetContactID

    void Enabled() override;
    void Disabled() override;

    void OnKeloCollisionEnter(CollisionEvent& e) override;
    void OnKeloCollisionStay(CollisionEvent& e) override;
    void OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a, Kelo::Physics::ShapeHandleIndex b,
                             Kelo::Physics::ReceivingHandle receivingHandle,
                             Kelo::Physics::CollisionCache& cache) override;
    void VerifyReset() override { Clear(); }

    virtual void OnImpact(ContactData& data, int pointIdx, ContactPointInfo& point);
    virtual void OnTouchingPointEnter(ContactData& data, int pointIdx, ContactPointInfo& point);
    virtual void OnTouchingPointStay(ContactData& data, int pointIdx, ContactPointInfo& point);
    virtual void OnTouchingPointExit(ContactData& data, int pointIdx);
    virtual void Clear();

    // Whether the point is new, and the surfaces came together faster than the threshold.
    static bool IsImpact(const ContactPointInfo& point, float velocityThreshold);
    // Copies the marker into the world. Returns null if the marker or the world is missing.
    static engine::SceneObject* PlaceMarker(const engine::SceneObject* marker, Kelo::Math::Vec2 position);

  private:
    void ProcessContactData(ContactData& data, CollisionEvent& e);
    void EndContact(ContactData& data);
};

}  // namespace KeloPhysics
