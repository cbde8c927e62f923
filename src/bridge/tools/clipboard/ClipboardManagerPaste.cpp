#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "foundation/utils/Utils.h"
#include "game/GameSettings.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "view/audio/InterfaceAudio.h"

// Stamping the copy into the bridge. What doesn't fit is left out, and the rest goes ahead.

using engine::Vector3;

namespace {

bool CanPasteJointAtPosition(Vector3 position) {
    return BridgeJointPlacement::IsInsideWorldOrShowBounds(position) &&
           !BridgeJoints::JointOverlapsPosition(position, GameSettings::NodeDiameter()) &&
           !BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(position);
}

void MaybeSplitPastedJoint(BridgeJoint& joint, const BridgeJoint* source) {
    if (!source || !source->m_IsSplit || joint.m_IsSplit) return;
    joint.Split();
    HydraulicsController::CopySplitJointState(source, &joint);
}

// Gives those that are new.
std::vector<BridgeJoint*> PasteJoints() {
    std::vector<BridgeJoint*> joints;
    for (ClipboardJoint* copy : ClipboardManager::GetJoints()) {
        if (copy->WillMerge()) copy->m_PastedBridgeJoint = copy->m_MergeBridgeJoint;
        if (copy->WillMerge() || copy->IsBad() || !CanPasteJointAtPosition(copy->Position())) continue;
        BridgeJoint* joint = BridgeJoints::CreateJoint(copy->Position(), Utils::GenerateUniqueId());
        if (!joint) continue;
        copy->m_PastedBridgeJoint = joint;
        MaybeSplitPastedJoint(*joint, copy->m_SourceBridgeJoint);
        joints.push_back(joint);
    }
    return joints;
}

BridgeJoint* FindPastedJointMatchingSourceJoint(const BridgeJoint* source) {
    const ClipboardJoint* copy = ClipboardManager::FindClipboardJointMatchingSourceJoint(source);
    return copy ? copy->m_PastedBridgeJoint.Get() : nullptr;
}

BridgeEdge* TryPasteEdge(BridgeJoint* a, BridgeJoint* b, BridgeMaterialType material) {
    if (!a || !b) return nullptr;
    BridgeEdge* existing = BridgeEdges::GetEdgeFromJoints(a, b);
    if (!existing && !BridgeJoints::JointsCanAddEdgeWithoutExceedingEdgeLimit(*a, *b)) {
        BridgeJointPlacement::ShowMaxEdgesExceededWarning();
        return nullptr;
    }
    if (!BridgeEdges::CanFormOrReplaceEdge(*a, *b, material) ||
        BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(a->Position(), b->Position(), material,
                                                              BridgeMaterials::GetCollisionRadius(material)))
        return nullptr;
    if (existing) BridgeJointPlacement::RemoveReplacedEdge(*existing);
    return BridgeEdges::CreateEdge(a, b, material, Utils::GenerateUniqueId(), nullptr);
}

void PasteHydraulics(const BridgeEdge& edge, const BridgeEdge& source) {
    const Piston* original = Pistons::GetPistonOnEdge(&source);
    if (!original) return;
    Piston* piston = Pistons::CreatePiston(
        edge.m_JointA, edge.m_JointB, original->m_Slider->GetNormalizedValue(), Utils::GenerateUniqueId());
    for (HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (piston && phase.AffectsPiston(original)) phase.m_Pistons.emplace_back(piston);
}

void PasteSpring(BridgeEdge& edge, const BridgeEdge& source) {
    if (const BridgeSpring* original = source.m_SpringCoilVisualization)
        BridgeSprings::CreateSpring(edge, original->m_Slider->GetNormalizedValue(),
                                    Utils::GenerateUniqueId());
}

void MaybeCopyEdgeJointSelections(BridgeEdge& edge, const BridgeEdge& source) {
    if (source.m_JointA->m_IsSplit && edge.m_JointA->m_IsSplit) edge.m_JointAPart = source.m_JointAPart;
    if (source.m_JointB->m_IsSplit && edge.m_JointB->m_IsSplit) edge.m_JointBPart = source.m_JointBPart;
    edge.RefreshJointSelectorNumbers();
}

BridgeEdge* PasteEdge(const BridgeEdge& source) {
    BridgeEdge* edge =
        TryPasteEdge(FindPastedJointMatchingSourceJoint(source.m_JointA),
                     FindPastedJointMatchingSourceJoint(source.m_JointB), source.GetMaterialType());
    if (!edge) return nullptr;
    if (source.IsPiston()) PasteHydraulics(*edge, source);
    if (source.IsSpring()) PasteSpring(*edge, source);
    MaybeCopyEdgeJointSelections(*edge, source);
    Budget::AdjustBudgetForAddedEdge(*edge);  // the next one has to fit into what is left
    return edge;
}

std::vector<BridgeEdge*> PasteEdges() {
    std::vector<BridgeEdge*> edges;
    for (ClipboardEdge* copy : ClipboardManager::GetEdges()) {
        if (copy->m_SourceBridgeEdge) copy->m_PastedBridgeEdge = PasteEdge(*copy->m_SourceBridgeEdge);
        if (copy->m_PastedBridgeEdge) edges.push_back(copy->m_PastedBridgeEdge);
    }
    if (edges.empty())
        InterfaceAudio::PlayErrorBeep();
    else
        InterfaceAudio::Play("ui_build_paste");
    BridgeJointSelectors::RefreshVisibility();
    return edges;
}

// A new joint that got no edge was never there.
void CleanUpAfterPaste(std::vector<BridgeJoint*>& newJoints) {
    for (BridgeJoint* orphan : BridgeJoints::GetOrphanedJoints())
        if (std::erase(newJoints, orphan) > 0) orphan->Destroy();
    BridgeJoints::DeleteOrphanedJoints();
    for (ClipboardJoint* copy : ClipboardManager::GetJoints()) copy->m_PastedBridgeJoint = nullptr;
    for (ClipboardEdge* copy : ClipboardManager::GetEdges()) copy->m_PastedBridgeEdge = nullptr;
}

}  // namespace

void ClipboardManager::Paste() {
    BridgeActions::StartRecording();
    std::vector<BridgeJoint*> joints = PasteJoints();
    const std::vector<BridgeEdge*> edges = PasteEdges();
    CleanUpAfterPaste(joints);
    AlignClipboardAnchors();
    BridgeActions::Create(joints);
    BridgeActions::Create(edges);
    BridgeActions::FlushRecording();
}

bool ClipboardManager::HasMaterialToPasteEdge(BridgeMaterialType material) {
    return Budget::HasMaterialLeft(material);
}

bool ClipboardManager::CanAffordToPasteEdge(const BridgeJoint& a, const BridgeJoint& b,
                                            BridgeMaterialType material) {
    return Budget::CanAffordEdge(Distance(a.Position(), b.Position()), material);
}
