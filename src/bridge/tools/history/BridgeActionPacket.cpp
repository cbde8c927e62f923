#include "bridge/tools/history/BridgeActionPacket.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"

using engine::Vector3;

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeJoint& joint, Vector3 translation)
    : m_Action(action), m_Joint(BridgeJoints::MakeProxy(joint)), m_Translation(translation) {}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const Piston& piston, Vector3 translation)
    : m_Action(action), m_Piston(Pistons::MakeProxy(piston)), m_Translation(translation) {}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeSpring& spring, Vector3 translation)
    : m_Action(action), m_Spring(BridgeSprings::MakeProxy(spring)), m_Translation(translation) {}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeEdge& edge)
    : m_Action(action), m_Edge(BridgeEdges::MakeProxy(edge)) {
    if (edge.m_SpringCoilVisualization) m_Spring = BridgeSprings::MakeProxy(*edge.m_SpringCoilVisualization);
    const Piston* piston = edge.IsPiston() ? Pistons::GetPistonOnEdge(&edge) : nullptr;
    if (!piston) return;
    m_Piston = Pistons::MakeProxy(*piston);
    m_PistonHydraulicPhases.emplace();
    for (const HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (phase.m_HydraulicsPhase && phase.AffectsPiston(piston))
            m_PistonHydraulicPhases->push_back(phase.m_HydraulicsPhase->m_Guid);
}
