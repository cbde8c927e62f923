/*
 * Connects the component with its DynamicAnchorState in the world. SetWorldAndIndex stores the
 * index by which state() finds that state, so it has to run before CalcAnchorAndPivot and
 * PrepForSolving, which also need body0 and node1. The component holds the settings, and
 * PrepForSolving hands them to the state.
 */
#include "physics/joints/DynamicAnchorJoint.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "foundation/Registry.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/DynamicAnchorState.h"
#include "physics/math/GlDrawer.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Physics::SolverSettings;
using Viewers::GlDrawer;

FIELDS_OF_DERIVED(DynamicAnchorJoint, LoggingWorldObject, connectedNode, stiffness, damping, drawGizmos,
                  debug_dontUseAveragedPivot)

void DynamicAnchorJoint::Created() {
    LoggingWorldObject::Created();
    m_Body = Object().Get<Rigidbody>();
}

void DynamicAnchorJoint::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<DynamicAnchorJoint>::Add(this);
}

void DynamicAnchorJoint::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<DynamicAnchorJoint>::Remove(this);
}

void DynamicAnchorJoint::SetWorldAndIndex(World* newWorld, int index) {
    world = newWorld;
    // Indices have to fit in 16 bits, so at most 32767; a negative one means outside the world.
    worldIdx = static_cast<int16_t>(index);
}

DynamicAnchorState& DynamicAnchorJoint::state() const {
    ASSERT(isAddedToWorld());
    return world->dynamicAnchorStates[worldIdx];
}

void DynamicAnchorJoint::CalcAnchorAndPivot() {
    state().CalcAnchorAndPivot(body0->state(), node1->pos());
}

void DynamicAnchorJoint::PrepForSolving(const SolverSettings& settings) {
    ASSERT(body0 && body0->isAddedToWorld() && node1 && node1->isAddedToWorld());
    const RigidbodyState& body = body0->state();
    DynamicAnchorState& own = state();
    // Copied at each preparation, so that a change of the fields takes effect with the next one.
    own.stiffness = stiffness;
    own.damping = damping;
    own.debug_dontUseAveragedPivot = debug_dontUseAveragedPivot;
    // The world indices of the body and node also serve as their indices in the solver's arrays,
    // so the orders must match.
    own.PrepForSolving(settings, body, body0->worldIdx, node1->solverNode(), node1->worldIdx);
    if (!drawGizmos) return;
    const Kelo::Math::Vec2 from = body.t2.position, to = body.t2 * own.anchor;
    GlDrawer::SetColor(engine::Color::White());
    GlDrawer::DrawLine({from.x, from.y}, {to.x, to.y});
}

}  // namespace KeloPhysics
