#include <algorithm>
#include <cmath>
#include <vector>

#include "bridge/Bridge.h"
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
#include "bridge/tools/placement/AutomaticTriangles.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/placement/RepeatedShape.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "foundation/Localize.h"
#include "foundation/scene/Show.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/GameManager.h"
#include "game/GameSettings.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/build/help/Tips.h"
#include "view/audio/BridgeAudio.h"

// What a stroke of the pen does to the bridge, as one step for undo.

using engine::Vector3;

namespace {

BridgeEdge* DrawEdge(BridgeJoint& from, BridgeJoint& to) {
    return BridgeEdges::CreateEdgeWithPistonOrSpring(&from, &to, Bridge::m_BuildMaterialType);
}

void Announce(const BridgeEdge& edge) {
    BridgeJointPlacement::MaybeMakeEdgeSliderVisible(edge);
    BridgeAudio::PlayCreateEdge(edge.GetMaterialType());
}

void MaybeTellAboutCopying(const BridgeEdge& drawn) {
    constexpr const char* Words = "UI_COPY_INSTEAD";
    if (!Profile::m_ViewedTipLocIds.contains(Words) && IsDrawnAgain(drawn)) Tips::SayOnce(Words);
}

// A first drawbridge stays shut, since nothing shows that its joints can be split. The campaign has a page on
// that before it asks for it.
void MaybeTellAboutSplitting(const BridgeEdge& drawn) {
    if (drawn.IsPiston() && GameManager::GetGameMode() == GameMode::SANDBOX &&
        !HydraulicsPhases::m_Phases.empty() && BridgeJoints::GetNumSplitJoints() == 0)
        Tips::SayOnce("UI_SPLIT_TO_OPEN");
}

void TakeOverSplitParts(BridgeEdge& edge, const BridgeEdge& old) {
    const bool sameWay = edge.m_JointA == old.m_JointA;
    edge.m_JointAPart = sameWay ? old.m_JointAPart : old.m_JointBPart;
    edge.m_JointBPart = sameWay ? old.m_JointBPart : old.m_JointAPart;
    edge.RefreshJointSelectorNumbers();
}

BridgeEdge* ReplaceEdge(BridgeEdge* old, BridgeJoint& from, BridgeJoint& to) {
    if (old) BridgeJointPlacement::RemoveReplacedEdge(*old);
    BridgeEdge* edge = DrawEdge(from, to);
    if (!edge) return nullptr;
    if (old) TakeOverSplitParts(*edge, *old);
    BridgeActions::Create(*edge);
    return edge;
}

bool CanPlaceNewJoint(const BridgeJoint& from, Vector3 position) {
    return BridgeJoints::CanCreateJointAtPosition(position, from.Position(), Bridge::m_BuildMaterialType) &&
           Budget::CanAffordEdge(Distance(from.Position(), position), Bridge::m_BuildMaterialType);
}

// Ropes, springs and pistons don't hand a movement on as it is, nor does a split joint.
template <class Visit>
void VisitStiffNeighbours(const BridgeJoint& joint, Visit visit) {
    using enum BridgeMaterialType;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive() || !edge->HasJoint(&joint)) continue;
        const bool isStiff =
            edge->IsRoad() || edge->GetMaterialType() == WOOD || edge->GetMaterialType() == STEEL;
        if (const BridgeJoint* other = edge->OtherJoint(&joint); isStiff && !other->m_IsSplit) visit(other);
    }
}

// What moves as one with an edge from the start to `pos`, whatever a phase does. About an anchor each part
// turns by itself, so from there the nearest one counts.
void CollectWhatMovesAlong(const BridgeJoint& start, Vector3 pos, std::vector<const BridgeJoint*>& joints) {
    joints.clear();
    if (start.m_IsSplit) return;
    const BridgeJoint* first = start.m_IsAnchor ? nullptr : &start;
    if (!first)
        VisitStiffNeighbours(start, [&](const BridgeJoint* joint) {
            if (!first || Distance(joint->Position(), pos) < Distance(first->Position(), pos)) first = joint;
        });
    if (first) joints.push_back(first);
    for (size_t i = 0; i < joints.size(); i++)
        if (!joints[i]->m_IsAnchor)
            VisitStiffNeighbours(*joints[i], [&](const BridgeJoint* joint) {
                if (std::ranges::find(joints, joint) == joints.end()) joints.push_back(joint);
            });
}

}  // namespace

bool BridgeJointPlacement::TryFormEdgeBetweenJoints(BridgeJoint& selected, BridgeJoint* clicked,
                                                    BridgeMaterialType material, bool preview) {
    if (selected.HasMaxEdges()) {
        if (!preview) ShowMaxEdgesExceededWarning();
        return false;
    }
    // Without a joint to end at, the edge ends where the preview shows it.
    const Vector3 end = GetPlacementPos();
    if (!BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &selected, clicked, material) &&
        IsWithinReach(selected.Position(), end)) {
        if (BridgeJoint* there = BridgeJoints::FindClosestJointWithin(end.XY(), GameSettings::NodeRadius()))
            clicked = there;
        else if (CanPlaceNewJoint(selected, end))
            return preview || FormEdgeToNewJoint(selected, end);
    }
    if (!clicked) return false;
    if (!preview && !BridgeJoints::JointsCanAddEdgeWithoutExceedingEdgeLimit(selected, *clicked))
        ShowMaxEdgesExceededWarning();
    if (!BridgeEdges::CanFormOrReplaceEdge(selected, *clicked, material)) return false;
    if (!preview) FormEdgeToJoint(selected, *clicked);
    return true;
}

bool BridgeJointPlacement::FormEdgeToNewJoint(BridgeJoint& from, Vector3 position) {
    BridgeJoint* joint = BridgeJoints::CreateJoint(position, Utils::GenerateUniqueId());
    if (!joint) return false;
    BridgeActions::StartRecording();
    BridgeActions::Create(*joint);
    if (const BridgeEdge* edge = DrawEdge(from, *joint)) {
        Announce(*edge);
        BridgeActions::Create(*edge);
        if (IsShown(m_SnapTraceDot) && m_SnapTraceDotEdge)
            SplitEdgeWithNode(*m_SnapTraceDotEdge, *joint, from);
        Triangulate(joint, edge->GetMaterialType());
        MaybeTellAboutCopying(*edge);
        MaybeTellAboutSplitting(*edge);
    }
    BridgeActions::FlushRecording();
    DeSelectJoint(from);
    SelectJoint(*joint);
    return true;
}

void BridgeJointPlacement::FormEdgeToJoint(BridgeJoint& from, BridgeJoint& to) {
    BridgeActions::StartRecording();
    BridgeEdge* edge = BridgeEdges::GetEdgeFromJoints(&from, &to);
    // One that is there already stays: a new one in its place would be a step that undoes nothing.
    if (!edge || edge->GetMaterialType() != Bridge::m_BuildMaterialType) edge = ReplaceEdge(edge, from, to);
    if (edge) {
        Announce(*edge);
        Triangulate(&to, edge->GetMaterialType());
        MaybeTellAboutCopying(*edge);
        MaybeTellAboutSplitting(*edge);
    }
    BridgeActions::FlushRecording();
    DeSelectJoint(from);
    SelectJoint(to);
}

void BridgeJointPlacement::RemoveReplacedEdge(BridgeEdge& edge) {
    Budget::AdjustBudgetForRemovedEdge(edge);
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
    if (&origin != edge.m_JointA) addPiece(edge.m_JointA, &newJoint);
    if (&origin != edge.m_JointB) addPiece(&newJoint, edge.m_JointB);
    edge.ForceDisable();
    edge.SetStressColor(0.0f);
    BridgeActions::Delete(edge);
}

bool BridgeJointPlacement::HasMaterialForSplit(const BridgeEdge& edge, BridgeMaterialType newEdgeMaterial) {
    const int needed = Budget::ShareLimit(edge.GetMaterialType(), newEdgeMaterial) ? 2 : 1;
    return Budget::GetMaterialLeft(edge.GetMaterialType()) >= needed;
}

bool BridgeJointPlacement::MaterialCanAutoTriangulate(BridgeMaterialType material) {
    using enum BridgeMaterialType;
    return material == WOOD || material == STEEL || material == SPRING;
}

void BridgeJointPlacement::CollectJointsForTriangulation(Vector3 pos, float range) {
    m_TriangulateJoints.clear();
    static std::vector<const BridgeJoint*> movesAlong;  // asked in every frame
    const bool mayMove = !HydraulicsPhases::m_Phases.empty();
    if (mayMove) CollectWhatMovesAlong(*m_SelectedJoint, pos, movesAlong);
    for (BridgeJoint* joint : BridgeJoints::m_Joints) {
        if (!joint->IsActive() || joint == m_SelectedJoint) continue;
        if (mayMove && std::ranges::find(movesAlong, joint) == movesAlong.end()) continue;
        const float distance = Distance(joint->Position().XY(), pos.XY());
        if (BridgeEdges::IsValidEdgeLength(distance, GameSettings::NodeDiameter(), range) &&
            !BridgeEdges::LineSegmentCrossesSolidEdge(pos, joint->Position(), m_HoverJoint, joint))
            m_TriangulateJoints.emplace_back(joint);
    }
}

// Only where the corner at the pen's start is no wider than a right angle: elsewhere nobody expects a
// triangle.
void BridgeJointPlacement::CollectTooFarForTriangle(Vector3 pos, float range) {
    m_TooFarForTriangle.clear();
    const auto squared = [](Vector3 a, Vector3 b) { return (a.XY() - b.XY()).LengthSquared(); };
    const Vector3 start = m_SelectedJoint->Position();
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive() || edge->IsPiston() || !edge->HasJoint(m_SelectedJoint)) continue;
        BridgeJoint* joint = edge->OtherJoint(m_SelectedJoint);
        const float far = squared(joint->Position(), pos);
        if (!BridgeEdges::IsValidEdgeLength(std::sqrt(far), 0.0f, range) &&
            far <= squared(start, pos) + squared(start, joint->Position()) &&
            !BridgeEdges::LineSegmentCrossesSolidEdge(pos, joint->Position(), m_HoverJoint, joint))
            m_TooFarForTriangle.emplace_back(joint);
    }
}

void BridgeJointPlacement::Triangulate(BridgeJoint* source, BridgeMaterialType material) {
    if (!source || !MaterialCanAutoTriangulate(material)) return;
    Budget::UpdateManual();
    bool hasClosed = false;
    for (BridgeJoint* joint : m_TriangulateJoints) {
        if (BridgeEdges::GetEdgeFromJoints(source, joint) ||
            !BridgeEdges::CanFormEdgeBetweenJoints(nullptr, source, joint, material))
            continue;
        const BridgeEdge* edge = BridgeEdges::CreateEdgeWithPistonOrSpring(source, joint, material);
        if (!edge) continue;
        Budget::AdjustBudgetForAddedEdge(*edge);
        BridgeActions::Create(*edge);
        AutomaticTriangles::NoteClosed(*edge);
        hasClosed = true;
    }
    if (!hasClosed) return;
    if (AutomaticTriangles::AreNewlyUseless(*m_SelectedJoint, source->Position()))
        Tips::Say(AutomaticTriangles::Explanation);
    else
        Tips::SayOnce(AutomaticTriangles::Explanation);
}

void BridgeJointPlacement::MaybeMakeEdgeSliderVisible(const BridgeEdge& edge) {
    const Piston* piston = Pistons::GetPistonOnEdge(&edge);
    if (piston && piston->m_Slider) piston->m_Slider->MakeVisible();
    const BridgeSpring* spring = edge.m_SpringCoilVisualization;
    if (spring && spring->m_Slider) spring->m_Slider->MakeVisible();
}

void BridgeJointPlacement::ShowMaxEdgesExceededWarning() {
    const std::string limit = Utils::FormatInteger(BridgeJoints::MAX_EDGES_PER_JOINT);
    GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_MAX_EDGE_CONNECTIONS", limit),
                        MAX_EDGES_WARNING_DISPLAY_SECONDS);
}
