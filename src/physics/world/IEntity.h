#pragma once

#include <cstdint>
#include <vector>

namespace KeloPhysics {

class ICollisionListener;
struct RigidbodyState;

// What a shape knows of the rigid body that it belongs to.
class IEntity {
  public:
    std::vector<ICollisionListener*> collisionListeners;  // told of the body's contacts, in this order

    virtual RigidbodyState& state() = 0;
    virtual int16_t worldIndex() const = 0;  // the index in the world's list of bodies
    // One of the body's shapes got another index in the collision module.
    virtual void UpdateShapeHandleIndex(int16_t oldIndex, int16_t newIndex) = 0;

  protected:
    ~IEntity() = default;
};

}  // namespace KeloPhysics
