/*
 * Ties an object to its place in the world and to its shape.
 */
#include "physics/world/WorldObjectImpl.h"

#include "engine/core/Assert.h"

namespace Kelo::Physics {

void WorldObjectImpl::SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index) {
    // World and index change together: a world with an index from 0 up, or null with -1.
    ASSERT((newWorld != nullptr) == (index >= 0));
    world = newWorld;
    worldIdx = static_cast<int16_t>(index);
}

void WorldObjectImpl::UpdateShapeHandleIndex(int16_t, int16_t newIndex) {
    shapeHandleIndex = newIndex;
}

void WorldObjectImpl::SetShape(NewShape newShape) {
    // Lets code that has only the shape find its object, as GatherSegmentMotions does.
    newShape.handle.entityHandle = this;
    shape = std::move(newShape.shape);
    shapeHandle = newShape.handle;
}

void WorldObjectImpl::ReleaseShape() {
    if (!shapeHandle) return;
    shapeHandle.reset();
    shape.reset();
}

}  // namespace Kelo::Physics
