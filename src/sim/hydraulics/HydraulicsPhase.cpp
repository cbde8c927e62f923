/*
 * Passes a phase's pistons and split joints to the physics and sets them in motion.
 * AddToPhysicsHydraulicController has to come first, once the physics edges and nodes exist: it
 * builds a set in the controller and keeps its index, which StartSimulation uses to activate it.
 * If any piston can move, looping audio starts too, and Update ends it when the controller stands
 * still.
 */
#include "sim/hydraulics/HydraulicsPhase.h"

#include <algorithm>

#include "bridge/actuators/Piston.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "foundation/GameStateManager.h"
#include "level/SandboxItem.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"

using KeloPhysics::Part;
using PhysicsController = Kelo::Physics::HydraulicController;

FIELDS_OF(HydraulicsPhase, m_TimeDelaySeconds)

namespace {

// NONE_SPLIT would end up as Part::All as well, so the caller has to skip such joints beforehand.
Part PartToSplit(SplitJointState state) {
    switch (state) {
        case SplitJointState::A_SPLIT_ONLY:
            return Part::A;
        case SplitJointState::B_SPLIT_ONLY:
            return Part::B;
        case SplitJointState::C_SPLIT_ONLY:
            return Part::C;
        default:
            return Part::All;
    }
}

}  // namespace

void HydraulicsPhase::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
}

void HydraulicsPhase::Update() {
    if (m_AudioLoopPlaying && IsComplete() && GameStateManager::GetState() == GameState::SIM)
        StopPistonAudio();
}

void HydraulicsPhase::Destroyed() {
    // Both static lists have to let go of the phase, or they would still list it after its end.
    std::erase(HydraulicsPhases::m_Phases, this);
    HydraulicsController::RemovePhase(this);
}

bool HydraulicsPhase::PistonWillSimulate(const Piston* piston) {
    return piston && piston->Object().IsActiveInTree() && piston->m_Edge && piston->m_Edge->m_PhysicsEdge;
}

void HydraulicsPhase::AddToPhysicsHydraulicController() {
    const HydraulicsControllerPhase* phase =
        HydraulicsController::FindControllerPhaseWithHydraulicsPhase(this);
    PhysicsController* controller = PhysicsController::instance();
    if (!phase || !controller) return;
    PhysicsController::Set& set = controller->sets.emplace_back();
    // The third set gets index 2. The index holds only as long as no earlier set is removed or
    // moved.
    m_PhysicsSetIndex = static_cast<int>(controller->sets.size()) - 1;
    // Pistons without a physics edge are left out, so the set may have fewer edges than the phase
    // has pistons.
    for (const auto& piston : phase->m_Pistons)
        if (PistonWillSimulate(piston)) set.hydraulicEdges.emplace_back(piston->m_Edge->m_PhysicsEdge);
    for (const BridgeSplitJoint& joint : phase->m_SplitJoints) {
        if (joint.m_SplitJointState == SplitJointState::NONE_SPLIT || !joint.m_BridgeJoint) continue;
        set.nodeParts.push_back({joint.m_BridgeJoint->m_PhysicsNode, PartToSplit(joint.m_SplitJointState)});
    }
}

void HydraulicsPhase::StartSimulation() {
    const HydraulicsControllerPhase* phase =
        HydraulicsController::FindControllerPhaseWithHydraulicsPhase(this);
    PhysicsController* controller = PhysicsController::instance();
    if (!phase || !controller) return;
    // Activate the phase even without pistons: its split joints still come apart and join again.
    controller->Activate(m_PhysicsSetIndex);
    const bool anyMoves =
        std::ranges::any_of(phase->m_Pistons, [](const auto& piston) { return PistonWillSimulate(piston); });
    if (anyMoves) StartPistonAudio();
}

bool HydraulicsPhase::IsComplete() const {
    const PhysicsController* controller = PhysicsController::instance();
    // Asks about the whole controller, not just this phase's set. Without a controller nothing can
    // move, which counts as complete.
    return !controller || !controller->IsMoving();
}

void HydraulicsPhase::StartPistonAudio() {
    for (const auto& piston : HydraulicsController::GetPistonsForPhase(this))
        if (piston) piston->PlayLoopingAudio();
    // Makes Update watch for the end of the movement; without it the loops would play on.
    m_AudioLoopPlaying = true;
}

void HydraulicsPhase::StopPistonAudio() {
    for (const auto& piston : HydraulicsController::GetPistonsForPhase(this))
        if (piston) piston->StopLoopingAudio(false);
    m_AudioLoopPlaying = false;
}
