#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/scene/Ref.h"
#include "physics/bodies/ShapeHandle.h"

namespace KeloPhysics {
class WorldRecords;
}

namespace Kelo::Physics {

class EdgeHandle;
class NodeHandle;

// Handles are shared: the world holds all handles that are in it, and other owners may still read a handle
// after it has left the world (its `worldIdx` is -1 then).
using NodePtr = std::shared_ptr<NodeHandle>;
using EdgePtr = std::shared_ptr<EdgeHandle>;

// The base of the engine's own objects: nodes, edges and trigger boxes.
class WorldObjectImpl {
  public:
    enum class Kind : uint8_t { Node, Edge, Trigger };

    const Kind kind;
    bool isEnabled = true;  // false once the object has left the world's bounds and was frozen there
    int16_t worldIdx = -1;  // the index in the world's list of nodes, edges or triggers; -1 outside the world
    ShapeHandleIndex shapeHandleIndex;
    KeloPhysics::WorldRecords* world = nullptr;
    engine::Ref<engine::Entity> userData;  // what the object stands for in the game; only copied here

    // The object owns its shape for life. The shape's handle is kept here while the object is outside the
    // world, and in the collision module (Collide) otherwise.
    std::unique_ptr<KeloPhysics::Shape> shape;
    std::optional<ShapeHandle> shapeHandle;

    explicit WorldObjectImpl(Kind kind) : kind(kind) {}
    WorldObjectImpl(const WorldObjectImpl&) = delete;
    WorldObjectImpl& operator=(const WorldObjectImpl&) = delete;
    virtual ~WorldObjectImpl() = default;

    bool isAddedToWorld() const { return world != nullptr; }
    virtual bool isDynamic() const = 0;
    virtual void SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index);
    virtual void UpdateShapeHandleIndex(int16_t oldIndex, int16_t newIndex);

    void SetShape(NewShape newShape);
    void ReleaseShape();  // when the object is gone for good
};

}  // namespace Kelo::Physics
