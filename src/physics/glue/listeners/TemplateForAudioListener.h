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

// Follows every contact of the bodies that it listens to, point by point, and tells what a sound would want
// to know: impacts, and points that begin, go on and cease to touch. The plain one only places markers.
class TemplateForAudioListener : public Common::Class::SingletonBehaviour<TemplateForAudioListener>,
                                 public ICollisionListener {
    FIELDS(TemplateForAudioListener)
    using CollisionEvent = Kelo::Physics::CollisionEvent;
    using ContactPointInfo = Kelo::Physics::ContactPointInfo;

    float contactDistanceThreshold = 0.01f;  // closer than this is in touch
    float impactVelocityThreshold = 0.3f;
    float slidingVelocityThreshold = 0.1f;  // a marker shows what slides faster
    bool trackNormals = false;

    bool createDebugObjects = false;
    engine::Ref<engine::SceneObject> contactMarkerTemplate;
    engine::Ref<engine::SceneObject> impactMarkerTemplate;
    std::shared_ptr<const engine::Material> restingContactMaterial;
    std::shared_ptr<const engine::Material> slidingContactMaterial;

    std::map<Common::Math::Vec2Short, ContactData> datas;  // by the contact's name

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

    // Whether it is new, and the two came together faster than that.
    static bool IsImpact(const ContactPointInfo& point, float velocityThreshold);
    // A copy of the marker in the world; none without either.
    static engine::SceneObject* PlaceMarker(const engine::SceneObject* marker, Kelo::Math::Vec2 position);

  private:
    void ProcessContactData(ContactData& data, CollisionEvent& e);
    void EndContact(ContactData& data);
};

}  // namespace KeloPhysics
