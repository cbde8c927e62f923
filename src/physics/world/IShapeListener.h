#pragma once

namespace Kelo::Physics {

struct ShapeHandleIndex;

// Told of the collision shapes of nodes and edges, but not of those of bodies.
class IShapeListener {
  public:
    virtual void OnShapeAdded(ShapeHandleIndex s) = 0;
    virtual void OnShapeModified(ShapeHandleIndex s) = 0;
    virtual void OnShapeRemoved(ShapeHandleIndex s) = 0;  // called before it leaves

  protected:
    ~IShapeListener() = default;
};

}  // namespace Kelo::Physics
