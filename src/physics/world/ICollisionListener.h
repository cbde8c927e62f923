#pragma once

#include <cstdint>

namespace Kelo::Physics {
struct CollisionCache;
struct CollisionEvent;
struct ShapeHandleIndex;
enum class ReceivingHandle : uint8_t;
}  // namespace Kelo::Physics

namespace KeloPhysics {

// Told of the contacts of the rigid bodies that it is attached to: once when a pair of shapes begins to
// touch, in every later step in which it still does, and once when it has ended.
class ICollisionListener {
  public:
    virtual void OnKeloCollisionEnter(Kelo::Physics::CollisionEvent& e) = 0;
    virtual void OnKeloCollisionStay(Kelo::Physics::CollisionEvent& e) = 0;
    virtual void OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a, Kelo::Physics::ShapeHandleIndex b,
                                     Kelo::Physics::ReceivingHandle receivingHandle,
                                     Kelo::Physics::CollisionCache& cache) = 0;
    // The world was cleared; no contact is left.
    virtual void VerifyReset() = 0;

  protected:
    ~ICollisionListener() = default;
};

}  // namespace KeloPhysics
