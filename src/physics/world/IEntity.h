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

    // The body's record in the world's array.
    virtual RigidbodyState& state() = 0;
    virtual int16_t worldIndex() const = 0;
    // One of the body's shapes moved in the storage of shapes.
    virtual void UpdateShapeHandleIndex(int16_t oldIndex, int16_t newIndex) = 0;

  protected:
    ~IEntity() = default;
};

}  // namespace KeloPhysics
