/*
 * Carries out a finished PlacementPlan: creates the joint and edges it calls for, removes the
 * edges they take the place of, and records the changes in BridgeActions. Build is the way in. It
 * leaves the work to BuildPieces, unless the edge exists already, and then moves the selection to
 * the end joint. BuildPieces needs that joint before the drawn edge, and the drawn edge before the
 * split and the automatic edges, so the order is fixed.
 */
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/Assert.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "view/ScreenMessage.h"
#include "view/audio/BridgeAudio.h"

// The part of BridgeJointPlacement that changes the bridge. Each new edge is one step of undo.

using engine::Vector3;

namespace {

void OnEdgeBuilt(const BridgeEdge& edge) {
    BridgeJointPlacement::MaybeMakeEdgeSliderVisible(edge);
    BridgeAudio::PlayCreateEdge(edge.GetMaterialType());
}

// Only m_JointA is compared, so both edges must connect the same two joints. If the old edge ran
// from J1 to J2 and the new one runs from J2 to J1, the parts are swapped and each joint keeps its
// own.
void CopySplitParts(BridgeEdge& edge, const BridgeEdge& old) {
    const bool isSameDirection = edge.m_JointA == old.m_JointA;
    edge.m_JointAPart = isSameDirection ? old.m_JointAPart : old.m_JointBPart;
    edge.m_JointBPart = isSameDirection ? old.m_JointBPart : old.m_JointAPart;
    edge.RefreshJointSelectorNumbers();
}

// CopySplitParts still reads the old edge after its removal, so RemoveReplacedEdge may disable it
// but must not destroy it.
BridgeEdge* BuildEdge(const PlacementPlan& plan, BridgeJoint& end) {
    BridgeEdge* old = plan.replaced;
    if (old) BridgeJointPlacement::RemoveReplacedEdge(*old);
    BridgeEdge* edge = BridgeEdges::CreateEdgeWithPistonOrSpring(plan.start, &end, plan.material);
    if (!edge) return nullptr;
    if (old) CopySplitParts(*edge, *old);
    BridgeActions::Create(*edge);
    return edge;
}

BridgeJoint* BuildPieces(const PlacementPlan& plan) {
    BridgeJoint* end = plan.joint;
    BridgeActions::StartRecording();
    if (!end) {
        end = BridgeJoints::CreateJoint(plan.end, Utils::GenerateUniqueId());
        BridgeActions::Create(*end);
    }
    // Without the drawn edge nothing is split or triangulated, because SplitEdgeWithNode counts on
    // it to stand in for one half. The recording is closed either way.
    if (const BridgeEdge* edge = BuildEdge(plan, *end)) {
        OnEdgeBuilt(*edge);
        if (plan.splitEdge) BridgeJointPlacement::SplitEdgeWithNode(*plan.splitEdge, *end, *plan.start);
        BridgeJointPlacement::Triangulate(end, plan.material);
    }
    BridgeActions::FlushRecording();
    Budget::UpdateManual();
    return end;
}

}  // namespace

void BridgeJointPlacement::Build(const PlacementPlan& plan) {
    ASSERT(plan.start && plan.SelectsEnd());
    BridgeJoint* end = plan.existsAlready ? plan.joint.Get() : BuildPieces(plan);
    DeSelectJoint(*plan.start);
    SelectJoint(*end);
}

void BridgeJointPlacement::RemoveReplacedEdge(BridgeEdge& edge) {
    edge.ForceDisable();
    BridgeSelectionSet::DeSelectEdge(&edge);
    BridgeActions::Delete(edge);
}

// A line drawn from C to N on the edge A-B leaves A-N and N-B, while one drawn from A leaves only
// N-B. The pieces keep the material of the split edge, not that of the drawn one.
void BridgeJointPlacement::SplitEdgeWithNode(BridgeEdge& edge, BridgeJoint& newJoint,
                                             const BridgeJoint& origin) {
    const auto addPiece = [&](BridgeJoint* a, BridgeJoint* b) {
        const BridgeEdge* piece = BridgeEdges::CreateEdgeWithPistonOrSpring(a, b, edge.GetMaterialType());
        if (piece) BridgeActions::Create(*piece);
    };
    // The drawn edge already connects the new joint with `origin`.
    if (&origin != edge.m_JointA) addPiece(edge.m_JointA, &newJoint);
    if (&origin != edge.m_JointB) addPiece(&newJoint, edge.m_JointB);
    // This waits until the pieces exist, because addPiece reads the joints and the material from
    // the old edge.
    edge.ForceDisable();
    edge.SetStressColor(0.0f);
    BridgeActions::Delete(edge);
}

bool BridgeJointPlacement::HasMaterialForSplit(const BridgeEdge& edge, BridgeMaterialType newEdgeMaterial) {
    // Splitting takes one piece more, and the new edge itself may need another piece of the same material.
    const int needed = Budget::ShareLimit(edge.GetMaterialType(), newEdgeMaterial) ? 2 : 1;
    // With one piece left, a new edge with a separate limit passes (1 >= 1), but one that shares
    // the limit fails (1 < 2).
    return Budget::GetMaterialLeft(edge.GetMaterialType()) >= needed;
}

bool BridgeJointPlacement::MaterialCanAutoTriangulate(BridgeMaterialType material) {
    using enum BridgeMaterialType;
    return material == WOOD || material == STEEL || material == SPRING;
}

// The targets come from the shared m_Plan, not from the plan passed to Build, so m_Plan must not
// change before this runs.
void BridgeJointPlacement::Triangulate(BridgeJoint* source, BridgeMaterialType material) {
    if (!source || !MaterialCanAutoTriangulate(material) || m_TriangulateJoints.empty()) return;
    for (BridgeJoint* joint : m_TriangulateJoints) {
        const BridgeEdge* edge = BridgeEdges::CreateEdgeWithPistonOrSpring(source, joint, material);
        if (edge) BridgeActions::Create(*edge);
    }
}

// An edge with neither a piston nor a spring is left as it is. OnEdgeBuilt calls this for the
// drawn edge, but not for split pieces or automatic edges.
void BridgeJointPlacement::MaybeMakeEdgeSliderVisible(const BridgeEdge& edge) {
    const Piston* piston = Pistons::GetPistonOnEdge(&edge);
    if (piston && piston->m_Slider) piston->m_Slider->MakeVisible();
    const BridgeSpring* spring = edge.m_SpringCoilVisualization;
    if (spring && spring->m_Slider) spring->m_Slider->MakeVisible();
}

void BridgeJointPlacement::ShowMaxEdgesExceededWarning() {
    const std::string limit = Utils::FormatInteger(BridgeJoints::MAX_EDGES_PER_JOINT);
    ScreenMessage::ShowFailureReason(Localize::Get("UI_MAX_EDGE_CONNECTIONS", limit),
                                     MAX_EDGES_WARNING_DISPLAY_SECONDS, true);
}
