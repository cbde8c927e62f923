#pragma once

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/world/ICollisionListener.h"

namespace Kelo::Physics {

struct ContactPointInfo;

// Draws what the hub's listeners are told: a yellow circle where a contact begins, and at each of its points
// the normal in green and the impulse in yellow.
class DrawingTestCollisionListener : public Common::Class::SingletonBehaviour<DrawingTestCollisionListener>,
                                     public KeloPhysics::ICollisionListener {
    FIELDS(DrawingTestCollisionListener)
    bool alwaysEnableVisualization = false;  // whatever the hub's switch says
    float impulseScale = 50.0f;
    float normalScale = 0.5f;
    bool showDelayedImpulse = false;  // in white, in place of the applied one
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
