#pragma once

#include <string>

#include "physics/math/Bounds2.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Physics {

// A box in the world that calls back in every step for each node and each shape of a body that is in it. It
// only compares bounding boxes, so it costs next to nothing.
class FastAabbTrigger final : public WorldObjectImpl {
  public:
    using NodeOverlapCallback = void (*)(NodeHandle&);
    using BodyOverlapCallback = void (*)(KeloPhysics::Rigidbody&);

    static constexpr const char* DefaultName = "AabbTrigger";

    Kelo::Math::Bounds2 bounds;
    KeloPhysics::Layer layer = KeloPhysics::Layer::CollideEverything;
    NodeOverlapCallback nodeOverlapCallback = [](NodeHandle&) {};
    BodyOverlapCallback bodyOverlapCallback = [](KeloPhysics::Rigidbody&) {};
    std::string name = DefaultName;

    explicit FastAabbTrigger(const Kelo::Math::Bounds2& bounds)
        : WorldObjectImpl(Kind::Trigger), bounds(bounds) {}

    bool isDynamic() const override { return false; }
    int CompareTo(const FastAabbTrigger& other) const { return bounds.CompareTo(other.bounds); }
};

using TriggerPtr = std::shared_ptr<FastAabbTrigger>;

}  // namespace Kelo::Physics
