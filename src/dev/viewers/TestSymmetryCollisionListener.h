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

// Shows a developer whether each contact that begins also ends. Puts a marker on every point that touches,
// and removes the marker when the contact ends. A marker that stays in the air shows that an enter event had
// no exit event. Impacts leave markers that stay.
class TestSymmetryCollisionListener : public Common::Class::SingletonBehaviour<TestSymmetryCollisionListener>,
                                      public KeloPhysics::ICollisionListener {
    FIELDS(TestSymmetryCollisionListener)
    bool createObjects = true;
    bool alwaysEnableVisualization = false;  // even without UberCollisionListener::enableVisualization
    engine::Ref<engine::SceneObject> contactMarkerPrefab, impactMarkerPrefab;
    std::shared_ptr<const engine::Material> restingContactMaterial, slidingContactMaterial;
    float contactDistanceThreshold = 0.01f;  // metres; a point touches when the surfaces are nearer than this
    float impactVelocityThreshold = 0.1f;    // metres per second; slower impacts get no marker
    std::map<Common::Math::Vec2Short, KeloPhysics::ContactData> contactData;

    void OnKeloCollisionEnter(CollisionEvent& e) override;
    void OnKeloCollisionStay(CollisionEvent& e) override;
    void OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b, ReceivingHandle receivingHandle,
                             CollisionCache& cache) override;
    void VerifyReset() override { Clear(); }
    void Clear();
    bool isEmpty() const { return contactData.empty(); }

  private:
    engine::SceneObject* MakeMarker(const engine::SceneObject* prefab, const ContactPointInfo& point) const;
    void UpdateMarker(engine::Ref<engine::SceneObject>& marker, const ContactPointInfo& point,
                      bool exists) const;
};

}  // namespace Kelo::Physics
