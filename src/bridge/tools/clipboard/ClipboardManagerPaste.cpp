/*
 * Carries out m_Plan: creates the planned joints, then the edges between them, and records both as
 * one step of the history. Entry i of the plan belongs to entry i of m_Joints or m_Edges, so the
 * plan must have been made for the current copy. Each copied joint remembers in
 * m_PastedBridgeJoint which joint of the bridge stands for it; PasteJoints fills this in,
 * PasteEdges reads it, and Paste clears it at the end.
 */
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
#include "engine/render/Renderer.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

// The part of ClipboardManager that pastes the copy into the bridge, exactly as m_Plan says.

namespace {

// Gives the pasted edge a piston with the slider setting of the original, and enters it in each
// hydraulics phase that moves the original. Without a piston on the source edge, nothing happens.
void PasteHydraulics(const BridgeEdge& edge, const BridgeEdge& source) {
    const Piston* original = Pistons::GetPistonOnEdge(&source);
    if (!original) return;
    Piston* piston = Pistons::CreatePiston(
        edge.m_JointA, edge.m_JointB, original->m_Slider->GetNormalizedValue(), Utils::GenerateUniqueId());
    // The phases are taken by reference, so the new piston lands in the controller's own lists and
    // not in a copy of them.
    for (HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (piston && phase.AffectsPiston(original)) phase.m_Pistons.emplace_back(piston);
}

void PasteSpring(BridgeEdge& edge, const BridgeEdge& source) {
    // The pointer doubles as the test for a spring: if it is null, the edge stays without one.
    if (const BridgeSpring* original = source.m_SpringCoilVisualization)
        BridgeSprings::CreateSpring(edge, original->m_Slider->GetNormalizedValue(),
                                    Utils::GenerateUniqueId());
}

// To which part of a split joint a pasted edge belongs: usually the same as its source. But if the copy is
// mirrored about a joint that it shares with its source, it forms the other leaf of a drawbridge, and belongs
// to the other part.
SplitJointPart PartFor(SplitJointPart sourcePart, const BridgeJoint& source, const BridgeJoint& joint) {
    using enum SplitJointPart;
    // Compares addresses: the pasted edge must end at the very joint its source ends at, which
    // happens only when the copy merges there. A new joint is a different object, so its edges
    // keep their part.
    const bool isOtherLeaf =
        &joint == &source && !joint.m_IsAnchor && ClipboardManager::IsFlippedHorizontally();
    if (!isOtherLeaf) return sourcePart;
    return sourcePart == A ? B : A;
}

// Relies on joint A of the pasted edge standing for joint A of the source, and B for B. PasteEdge
// passes them in that order. Both joints must be split, because a copied split joint may have
// merged with one that isn't.
void MaybeCopyEdgeJointSelections(BridgeEdge& edge, const BridgeEdge& source) {
    const BridgeJoint &a = *edge.m_JointA, &b = *edge.m_JointB;
    const BridgeJoint &sourceA = *source.m_JointA, &sourceB = *source.m_JointB;
    if (sourceA.m_IsSplit && a.m_IsSplit) edge.m_JointAPart = PartFor(source.m_JointAPart, sourceA, a);
    if (sourceB.m_IsSplit && b.m_IsSplit) edge.m_JointBPart = PartFor(source.m_JointBPart, sourceB, b);
    edge.RefreshJointSelectorNumbers();
}

BridgeJoint* PasteJoint(const PastePlan::Joint& planned, const BridgeJoint& source) {
    BridgeJoint* joint = BridgeJoints::CreateJoint(planned.position, Utils::GenerateUniqueId());
    // Only new joints get here. A joint that the copy merges with is left as it is, split or not.
    if (!source.m_IsSplit) return joint;
    joint->Split();
    HydraulicsController::CopySplitJointState(&source, joint);
    return joint;
}

BridgeEdge* PasteEdge(BridgeEdge* replaced, BridgeJoint* a, BridgeJoint* b, const BridgeEdge& source) {
    // The old edge goes first, so that there are never two edges between the same joints.
    if (replaced) BridgeJointPlacement::RemoveReplacedEdge(*replaced);
    BridgeEdge* edge =
        BridgeEdges::CreateEdge(a, b, source.GetMaterialType(), Utils::GenerateUniqueId(), nullptr);
    if (source.IsPiston()) PasteHydraulics(*edge, source);
    if (source.IsSpring()) PasteSpring(*edge, source);
    // Comes last, as it needs the finished edge with both its joints.
    MaybeCopyEdgeJointSelections(*edge, source);
    return edge;
}

// A partial paste plays the paste sound and still shows why the rest is missing. An empty text
// shows no message.
void ShowPasteResult(const std::string& text, bool isAnythingPasted) {
    constexpr float Seconds = 5.0f;
    if (isAnythingPasted)
        InterfaceAudio::Play("ui_build_paste");
    else
        InterfaceAudio::PlayErrorBeep();
    if (!text.empty()) ScreenMessage::ShowFailureReason(text, Seconds, !isAnythingPasted);
}

}  // namespace

std::vector<BridgeJoint*> ClipboardManager::PasteJoints() {
    std::vector<BridgeJoint*> joints;
    for (size_t i = 0; i < m_Joints.size(); i++) {
        const PastePlan::Joint& planned = m_Plan.joints[i];
        ClipboardJoint& copy = *m_Joints[i];
        // Set before the test below, so that merging joints have their entry too. It is null for a
        // joint that doesn't merge, until one is created.
        copy.m_PastedBridgeJoint = planned.merged;
        // No planned edges means that the joint was left out, has no edge to hold, or repeats an
        // earlier preview. Creating it would leave a loose joint or a second one at the same
        // position.
        if (planned.merged || planned.edges == 0) continue;
        copy.m_PastedBridgeJoint = PasteJoint(planned, *copy.m_SourceBridgeJoint);
        joints.push_back(copy.m_PastedBridgeJoint);
    }
    return joints;
}

// Must run after PasteJoints. Both ends of an edge without failureReason are then set: the plan
// counted the edge at each of them, so each was either merged or created.
std::vector<BridgeEdge*> ClipboardManager::PasteEdges() {
    std::vector<BridgeEdge*> edges;
    for (size_t i = 0; i < m_Edges.size(); i++) {
        const PastePlan::Edge& planned = m_Plan.edges[i];
        if (planned.failureReason) continue;
        edges.push_back(PasteEdge(planned.replaced, m_Joints[planned.a]->m_PastedBridgeJoint,
                                  m_Joints[planned.b]->m_PastedBridgeJoint, *m_Edges[i]->m_SourceBridgeEdge));
    }
    return edges;
}

void ClipboardManager::Paste() {
    BridgeActions::StartRecording();
    const std::vector<BridgeJoint*> joints = PasteJoints();
    const std::vector<BridgeEdge*> edges = PasteEdges();
    // PasteJoints creates no joint without a planned edge, so the new joints have their edges by
    // now and the list can still be recorded below.
    BridgeJoints::DeleteOrphanedJoints();
    BridgeActions::Create(joints);
    BridgeActions::Create(edges);
    BridgeActions::FlushRecording();
    BridgeJointSelectors::RefreshVisibility();
    ShowPasteResult(m_Plan.HasNoEffect() ? Localize::Get("UI_ALREADY_THERE") : m_Plan.DescribeFailures(),
                    !edges.empty());
    // These pointers are valid for one paste only. The player may delete the pasted joints while
    // the copy lives on.
    for (ClipboardJoint* copy : m_Joints) copy->m_PastedBridgeJoint = nullptr;
    Budget::UpdateManual();
    AlignClipboardAnchors();
    engine::SkipDrawingThisFrame();  // pasting a large bridge has taken long enough
}

bool ClipboardManager::HasMaterialToPasteEdge(BridgeMaterialType material) {
    return Budget::HasMaterialLeft(material);
}

// Both questions look at a single edge against the current budget. The plan doesn't ask them,
// since it has to count many edges together and keeps its own RemainingBudget for that.
bool ClipboardManager::CanAffordToPasteEdge(const BridgeJoint& a, const BridgeJoint& b,
                                            BridgeMaterialType material) {
    return Budget::CanAffordEdge(Distance(a.Position(), b.Position()), material);
}
