#pragma once

namespace Kelo::Physics {

struct ShapeHandleIndex;

// Told of the shapes of nodes and edges.
class IShapeListener {
  public:
    virtual void OnShapeAdded(ShapeHandleIndex s) = 0;
    virtual void OnShapeModified(ShapeHandleIndex s) = 0;
    virtual void OnShapeRemoved(ShapeHandleIndex s) = 0;  // it is still there

  protected:
    ~IShapeListener() = default;
};

}  // namespace Kelo::Physics
