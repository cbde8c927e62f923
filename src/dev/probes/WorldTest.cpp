/*
 * Lays nodes in a row in the physics world and ties each to the one before, with kinematic ends
 * that hold the dynamic nodes between them.
 */
#include "dev/probes/WorldTest.h"

#include "physics/bodies/NodeHandle.h"
#include "physics/world/Definitions.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Core::WorldTest {

void CreateRope(Math::Vec2 offset, int numSegments, bool) {
    using KeloPhysics::MotionType;
    KeloPhysics::World* world = KeloPhysics::World::instance();
    NodePtr previous;
    // The bound is inclusive: 50 segments make 51 nodes and a rope 100 units long. Without a world
    // the loop never runs.
    for (int i = 0; world && i <= numSegments; i++) {
        const MotionType type = i == 0 || i == numSegments ? MotionType::Kinematic : MotionType::Dynamic;
        const NodePtr node =
            NodeHandle::Create(type, 1.0f, offset + Math::Vec2(2.0f * static_cast<float>(i), 0.0f));
        if (!world->AddNode(node)) return;
        if (previous && !world->AddEdge(KeloPhysics::World::CreateEdge_Inner(previous, node, {}), false))
            return;
        previous = node;
    }
}

}  // namespace Kelo::Physics::Core::WorldTest
