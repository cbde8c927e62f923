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

// The part of BridgeJointPlacement that changes the bridge. Each stroke is one step of undo.

using engine::Vector3;

namespace {

void Announce(const BridgeEdge& edge) {
    BridgeJointPlacement::MaybeMakeEdgeSliderVisible(edge);
    BridgeAudio::PlayCreateEdge(edge.GetMaterialType());
}

void TakeOverSplitParts(BridgeEdge& edge, const BridgeEdge& old) {
    const bool sameWay = edge.m_JointA == old.m_JointA;
    edge.m_JointAPart = sameWay ? old.m_JointAPart : old.m_JointBPart;
    edge.m_JointBPart = sameWay ? old.m_JointBPart : old.m_JointAPart;
    edge.RefreshJointSelectorNumbers();
}

BridgeEdge* DrawPiece(const Stroke& stroke, BridgeJoint& end) {
    BridgeEdge* old = stroke.replaced;
    if (old) BridgeJointPlacement::RemoveReplacedEdge(*old);
    BridgeEdge* edge = BridgeEdges::CreateEdgeWithPistonOrSpring(stroke.start, &end, stroke.material);
    if (!edge) return nullptr;
    if (old) TakeOverSplitParts(*edge, *old);
    BridgeActions::Create(*edge);
    return edge;
}

BridgeJoint* BuildPieces(const Stroke& stroke) {
    BridgeJoint* end = stroke.joint;
    BridgeActions::StartRecording();
    if (!end) {
        end = BridgeJoints::CreateJoint(stroke.end, Utils::GenerateUniqueId());
        BridgeActions::Create(*end);
    }
    if (const BridgeEdge* edge = DrawPiece(stroke, *end)) {
        Announce(*edge);
        if (stroke.cut) BridgeJointPlacement::SplitEdgeWithNode(*stroke.cut, *end, *stroke.start);
        BridgeJointPlacement::Triangulate(end, stroke.material);  // to the joints in m_Stroke.closing
    }
    BridgeActions::FlushRecording();
    Budget::UpdateManual();
    return end;
}

}  // namespace

void BridgeJointPlacement::Build(const Stroke& stroke) {
    ASSERT(stroke.start && stroke.MovesPen());
    BridgeJoint* end = stroke.existsAlready ? stroke.joint.Get() : BuildPieces(stroke);
    DeSelectJoint(*stroke.start);
    SelectJoint(*end);
}

void BridgeJointPlacement::RemoveReplacedEdge(BridgeEdge& edge) {
    edge.ForceDisable();
    BridgeSelectionSet::DeSelectEdge(&edge);
    BridgeActions::Delete(edge);
}

void BridgeJointPlacement::SplitEdgeWithNode(BridgeEdge& edge, BridgeJoint& newJoint,
                                             const BridgeJoint& origin) {
    const auto addPiece = [&](BridgeJoint* a, BridgeJoint* b) {
        const BridgeEdge* piece = BridgeEdges::CreateEdgeWithPistonOrSpring(a, b, edge.GetMaterialType());
        if (piece) BridgeActions::Create(*piece);
    };
    // The drawn edge already connects the new joint with `origin`.
    if (&origin != edge.m_JointA) addPiece(edge.m_JointA, &newJoint);
    if (&origin != edge.m_JointB) addPiece(&newJoint, edge.m_JointB);
    edge.ForceDisable();
    edge.SetStressColor(0.0f);
    BridgeActions::Delete(edge);
}

bool BridgeJointPlacement::HasMaterialForSplit(const BridgeEdge& edge, BridgeMaterialType newEdgeMaterial) {
    // Cutting takes one piece more, and the new edge itself may need another piece of the same material.
    const int needed = Budget::ShareLimit(edge.GetMaterialType(), newEdgeMaterial) ? 2 : 1;
    return Budget::GetMaterialLeft(edge.GetMaterialType()) >= needed;
}

bool BridgeJointPlacement::MaterialCanAutoTriangulate(BridgeMaterialType material) {
    using enum BridgeMaterialType;
    return material == WOOD || material == STEEL || material == SPRING;
}

void BridgeJointPlacement::Triangulate(BridgeJoint* source, BridgeMaterialType material) {
    if (!source || !MaterialCanAutoTriangulate(material) || m_TriangulateJoints.empty()) return;
    for (BridgeJoint* joint : m_TriangulateJoints) {
        const BridgeEdge* edge = BridgeEdges::CreateEdgeWithPistonOrSpring(source, joint, material);
        if (edge) BridgeActions::Create(*edge);
    }
}

void BridgeJointPlacement::MaybeMakeEdgeSliderVisible(const BridgeEdge& edge) {
    const Piston* piston = Pistons::GetPistonOnEdge(&edge);
    if (piston && piston->m_Slider) piston->m_Slider->MakeVisible();
    const BridgeSpring* spring = edge.m_SpringCoilVisualization;
    if (spring && spring->m_Slider) spring->m_Slider->MakeVisible();
}

void BridgeJointPlacement::ShowMaxEdgesExceededWarning() {
    const std::string limit = Utils::FormatInteger(BridgeJoints::MAX_EDGES_PER_JOINT);
    ScreenMessage::ShowRefusal(Localize::Get("UI_MAX_EDGE_CONNECTIONS", limit),
                               MAX_EDGES_WARNING_DISPLAY_SECONDS, true);
}
