#pragma once

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/world/ICollisionListener.h"

namespace Kelo::Physics {

struct ContactPointInfo;

// Draws the events that UberCollisionListener passes on: a yellow circle where a contact begins, and at each
// contact point the normal in green and the impulse in yellow.
class DrawingTestCollisionListener : public Common::Class::SingletonBehaviour<DrawingTestCollisionListener>,
                                     public KeloPhysics::ICollisionListener {
    FIELDS(DrawingTestCollisionListener)
    bool alwaysEnableVisualization = false;  // even without UberCollisionListener::enableVisualization
    float impulseScale = 50.0f;
    float normalScale = 0.5f;
    bool showDelayedImpulse = false;  // in white, instead of the applied impulse
    bool showEstimatedImpulse = false;
    bool showCollisionInfoIdx = false;

    void Enabled() override;
    void Disabled() override;

    void OnKeloCollisionEnter(CollisionEvent& e) override;
    void OnKeloCollisionStay(CollisionEvent& e) override;
    void OnKeloCollisionExit(ShapeHandleIndex, ShapeHandleIndex, ReceivingHandle, CollisionCache&) override {}
    void VerifyReset() override {}

  private:
    bool IsShown() const;
    void DrawPoint(const ContactPointInfo& point, int collisionInfoIdx) const;
};

}  // namespace Kelo::Physics
