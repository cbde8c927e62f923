#include "physics/glue/DampenDebrisMovementManager.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "foundation/Mathf.h"
#include "foundation/Smoothing.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using Math::Vec2;

FIELDS_OF_DERIVED(DampenDebrisMovementManager, ListenerBase, angularDrag)

namespace {

// A piece turns as fast as its ends move past each other, across the piece. Dampen takes the fraction `drag`
// of that velocity away. The lighter end takes the larger part of the change, in the ratio of the masses, so
// the piece as a whole flies on as before.
void Dampen(const EdgeHandle& edge, float drag) {
    const float mass0 = edge.node0->mass(), mass1 = edge.node1->mass();
    if (mass0 + mass1 <= 0.0f) return;
    Solver::SolverNode& node0 = edge.node0->solverNode();
    Solver::SolverNode& node1 = edge.node1->solverNode();
    const Vec2 across = (node1.pos - node0.pos).rotated90();
    if (!(across.sqrMagnitude() > Zv::Mathf::Epsilon2)) return;
    const Vec2 turning = across * (Dot(across, node1.vel - node0.vel) / across.sqrMagnitude());
    float ratio0 = mass0 != 0.0f ? 1.0f : 0.0f;
    if (mass0 * mass1 > 0.0f) ratio0 = mass1 / (mass0 + mass1);
    node0.vel += turning * drag * ratio0;
    node1.vel -= turning * drag * (1.0f - ratio0);
}

}  // namespace

void DampenDebrisMovementManager::AfterWorldFixedUpdate() {
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    ASSERT(world);
    const auto isDebris = [](const EdgePtr& edge) { return edge->material && edge->material->isDebris; };
    auto edge = std::find_if(world->edgeHandles.begin(), world->edgeHandles.end(), isDebris);
    if (edge == world->edgeHandles.end()) return;
    const float drag =
        Common::Math::Smoothing::SmoothingToInterpolationParam(angularDrag, world->settings.frameDeltaTime);
    for (; edge != world->edgeHandles.end(); ++edge)
        if (isDebris(*edge)) Dampen(**edge, drag);
}

}  // namespace Kelo::Physics::Scene
