/*
 * Runs the trace tool from frame to frame through two flags: m_TracingFollowsMouse while an arc is
 * drawn, and m_TracingLocked once it is placed. UpdateManual starts an arc at the selected joint
 * and lets its end follow the pointer. ProcessButtonDown places it, after a click, on a second
 * joint, or through AttachToJoint. ClearTraceLine resets both flags and hides everything.
 * ArcTracer does the geometry, and most methods here accept that there is none.
 */
#include "bridge/tools/trace/BridgeTrace.h"

#include <cmath>
#include <utility>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "engine/content/Content.h"
#include "engine/platform/Input.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Slider.h"
#include "foundation/Prefabs.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/menus/ActivePanels.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

// The part of BridgeTrace that draws and places the arc. The arc starts at the joint that is selected in
// BridgeJointPlacement.

using engine::Vector2;
using engine::Vector3;

namespace {

template <class Part>
Part* CreatePersistent(const engine::SceneObject* prefab) {
    if (!prefab) return nullptr;
    engine::SceneObject& object = engine::SceneObject::Copy(*prefab);
    // The static references to the copy would otherwise lose it when the scene changes.
    object.KeepAcrossScenes();
    return object.Get<Part>();
}

void HideHandlesAndLength(ArcTracer& tracer) {
    tracer.HideHandles();
    tracer.SetArcLengthInfoBoxVisibility(false);
}

}  // namespace

void BridgeTrace::Init(ArcShape shape) {
    m_ArcTracer = CreatePersistent<ArcTracer>(Prefabs::Instance().m_ArcTracer);
    m_ErrorParticleSystem = CreatePersistent<engine::ParticleSystem>(Prefabs::Instance().m_FillError);
    if (m_ErrorParticleSystem)
        engine::MakeFromTemplate("templates/tools/obstacle_ring", &m_ErrorParticleSystem->Object());
    m_TracingActive = m_ProcessClickOnNextButtonUp = false;
    m_Shape = shape;
    if (!m_ArcTracer) return;
    // SetShape would show the handles, although there is no arc yet.
    m_ArcTracer->SetShapeSilent(shape);
    m_ArcTracer->Clear();
}

void BridgeTrace::OnLayoutLoaded() {
    if (m_ArcTracer) m_ArcTracer->OnLayoutLoaded();
}

// Switches off the whole tracer object and leaves the spline's own state alone, so UnHide brings
// back an arc only if there was one.
void BridgeTrace::Hide() {
    if (m_ArcTracer) m_ArcTracer->Object().SetActive(false);
}

void BridgeTrace::UnHide() {
    if (m_ArcTracer) m_ArcTracer->Object().SetActive(true);
}

void BridgeTrace::UpdateManual() {
    // Comes before the early returns, so a chain goes on appearing when tracing is off or no arc
    // exists.
    UpdateFill();
    if (!m_ArcTracer) return;
    BridgeJoint* selected = BridgeJointPlacement::m_SelectedJoint;
    // The order of these checks matters. Losing the selection or turning the tool off drops an arc
    // that is being drawn, and must be handled before a different selected joint is taken as the
    // end of the arc.
    if (m_TracingFollowsMouse && (!selected || !m_TracingActive)) return ClearTraceLine();
    if (m_TracingFollowsMouse && selected != m_StartJoint) return ProcessButtonDown();
    if (!m_TracingActive) {
        // A placed arc stays visible when the tool is off, but can't be bent.
        if (m_TracingLocked && m_ArcTracer->HandlesVisible()) HideHandlesAndLength(*m_ArcTracer);
        return;
    }
    if (m_TracingLocked) m_ArcTracer->ShowHandles();
    // A tap on a split joint's number changes only that, so the placed arc stays.
    const bool mayBeTapOnNumber =
        BridgeJointPlacement::m_PressedSelector && !engine::Input::HasExceededTapRadius();
    // Also replaces an arc that is already placed. The next line then follows the pointer in the
    // same frame.
    if (!m_TracingFollowsMouse && selected && !mayBeTapOnNumber) StartArcAt(*selected);
    if (m_TracingFollowsMouse) FollowPointer();
    if (m_TracingLocked || m_TracingFollowsMouse)
        m_ArcTracer->SetArcLengthInfoBoxVisibility(ActivePanels::None());
}

void BridgeTrace::StartArcAt(BridgeJoint& joint) {
    m_ArcTracer->SetShapeSilent(m_Shape);
    m_ArcTracer->StartDrawingFrom(joint.Position().XY());
    // UpdateManual compares the selection with this joint. Without it, the start itself would
    // count as the second joint and end the arc.
    m_StartJoint = &joint;
    m_TracingFollowsMouse = true;
    m_TracingLocked = false;
    // Makes FollowPointer see a moved pointer on its next call, so the handles catch up at once.
    m_LastMousePos = {};
    GameUI::m_Instance->m_TraceTool->m_FillSlider->SetValue(100.0f);
    DrawTraceToMousePosition();
}

void BridgeTrace::FollowPointer() {
    m_ArcTracer->HideHandles();
    const Vector2 pointer = GameInput::GetMousePosition();
    // The arc is left alone while the pointer rests.
    if (std::exchange(m_LastMousePos, pointer) == pointer) return;
    // Twice, because the arc's handles are one call behind the pointer.
    for (int i = 0; i < 2; i++) DrawTraceToMousePosition();
}

void BridgeTrace::DrawTraceToMousePosition() {
    UpdatePlacementLine({}, GameUIBase::SnapPosToGrid(CalculatePlacementLineEndPos({})));
}

// The arc knows its start since StartArcAt, so only the end is used.
void BridgeTrace::UpdatePlacementLine(Vector3, Vector3 end) {
    if (m_ArcTracer) m_ArcTracer->ContinueDrawingTo(end.XY());
}

Vector3 BridgeTrace::CalculatePlacementLineEndPos(Vector3 start) {
    return {Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition()).XY(), start.z};
}

void BridgeTrace::DisablePlacementUI() {
    if (m_ArcTracer) m_ArcTracer->Clear();
}

void BridgeTrace::ProcessSoftButtonDown() {
    if (!m_TracingFollowsMouse) return;
    m_ProcessClickOnNextButtonUp = true;
    m_MousePosWhenButtonDown = GameInput::GetMousePosition();
}

void BridgeTrace::ProcessButtonUp() {
    // The flag is cleared whatever follows, so one press leads to one placement at most.
    if (!std::exchange(m_ProcessClickOnNextButtonUp, false)) return;
    const Vector2 moved = GameInput::GetMousePosition() - m_MousePosWhenButtonDown;
    // Each axis is tested separately: a move of (0.5, 0.9) still counts as a click, one of (1, 0)
    // doesn't.
    if (std::fabs(moved.x) < 1.0f && std::fabs(moved.y) < 1.0f) ProcessButtonDown();
}

void BridgeTrace::AttachToJoint(const BridgeJoint* joint) {
    if (!m_TracingFollowsMouse || !joint || joint == m_StartJoint) return;
    // Puts the end exactly on the joint, where following the pointer would snap it to the grid.
    m_ArcTracer->ContinueDrawingTo(joint->Position().XY());
    ProcessButtonDown();
}

void BridgeTrace::ProcessButtonDown() {
    if (!m_TracingFollowsMouse) return;
    // After a failure the arc is hidden but drawing goes on, and the next pointer move shows it
    // again.
    if (!m_ArcTracer->Finish()) return InterfaceAudio::PlayErrorBeep();
    // UpdateManual starts an arc at a selected joint whenever none is being drawn, so a selection
    // that remained would replace the arc just placed.
    BridgeJointPlacement::CancelSelection();
    m_TracingFollowsMouse = false;
    m_TracingLocked = true;
    InterfaceAudio::Play("ui_build_tracetool_shape_dragRelease");
}

void BridgeTrace::ClearTraceLine() {
    m_TracingFollowsMouse = m_TracingLocked = false;
    if (!m_ArcTracer) return;
    // ArcTracer::Clear hides only the curve and its line, so the handles and the length box are
    // hidden separately.
    HideHandlesAndLength(*m_ArcTracer);
    m_ArcTracer->Clear();
    m_ArcTracer->LockTangents();
}

void BridgeTrace::SetShape(ArcShape shape) {
    // Remembered here for later arcs, because StartArcAt hands it to the tracer each time.
    m_Shape = shape;
    if (m_ArcTracer) m_ArcTracer->SetShape(shape);
}

bool BridgeTrace::IsVisible() {
    // Both states count: the object is off after Hide, the spline after Clear.
    return m_ArcTracer && m_ArcTracer->Object().IsActiveInTree() && m_ArcTracer->IsTracerVisible();
}

bool BridgeTrace::IsLongEnoughToPlace() {
    // The same limit as in ArcTracer::Finish, so the two agree on which arcs can be placed.
    return m_ArcTracer && m_ArcTracer->GetArcDistance() >= ArcTracer::MIN_ARC_DISTANCE;
}

bool BridgeTrace::TangentsLocked() {
    // Without a tracer the answer is the state in which each arc starts.
    return !m_ArcTracer || m_ArcTracer->TangentsLocked();
}

bool BridgeTrace::IsDraggingHandles() {
    return IsVisible() && m_ArcTracer->IsDraggingHandles();
}

void BridgeTrace::ClearDraggingHandles() {
    if (m_ArcTracer) m_ArcTracer->ResetDraggingHandles();
}
