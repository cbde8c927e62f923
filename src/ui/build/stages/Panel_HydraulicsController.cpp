/*
 * Lets the player assign pistons and split joints to the selected hydraulics phase while the usual
 * bottom bar is locked. Opened switches the bridge and the bars to this mode and Closed switches
 * them back. In between, Update works out whether the window's background takes clicks, then
 * handles dragging, then the choice of a phase. Clicks on the bridge come in through SelectPiston
 * and SelectSplitJoint, which hand the selected phase to HydraulicsController and then tell
 * Sandbox that the bridge changed. The stages themselves are drawn by m_Stages, which is addressed
 * with stages of the level and finds its own copies of them.
 */
#include "ui/build/stages/Panel_HydraulicsController.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/SplitJointNumber.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/picking/Collider.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/Profile.h"
#include "records/bridge/SplitJointState.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/stages/Panel_Stages.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_HydraulicsController, Window, m_ThreeWayJointsToggle,
                  m_ThreeWayJointsTogglePointerEvents, m_AddAll, m_RemoveAll, m_OK, m_Background,
                  m_BackgroundBottom, m_Stages)

namespace {

// Panel_Stages::ClampCanvasPos uses the same distance of 30 between timelines. Change both
// together, or the canvas size and the scrolling limits no longer agree.
constexpr float TimelineGap = 30.0f;
constexpr float BottomMargin = 10.0f;

// A finger gets the joint of the nearest handle, a mouse only one whose hotspot its ray hits. The
// hotspot's collider can sit on a child object, so the joint is looked up through the parents.
BridgeJoint* FindJointAt(engine::Vector2 screenPos) {
    if (engine::Input::IsFinger()) return JointOfHotspot(FindNearestHandle(screenPos));
    const engine::Collider* hotspot = Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return hotspot ? hotspot->Object().GetInParents<BridgeJoint>() : nullptr;
}

// A piston is thinner than a finger, so take the one nearest to the touch.
Piston* FindPistonNear(engine::Vector2 screenPos) {
    // Needs a main camera, which UpdateBackgroundBlocking checks before it looks for pistons.
    const engine::Camera& camera = *Cameras::MainCamera();
    Piston* nearest = nullptr;
    // Both the limit and the best distance so far. With a radius of 40, a piston at 25 lowers it
    // to 25, and one at 30 is then skipped.
    float distance = Utils::GetTouchRadius();
    for (Piston* piston : Pistons::m_Pistons) {
        if (!piston->m_Edge || !piston->m_Edge->IsActive()) continue;
        // Measured on the screen and not in the world, so that the tolerance for a finger stays
        // the same however far the camera is zoomed.
        const engine::Vector3 a = camera.WorldToScreen(piston->m_JointA->Position()),
                              b = camera.WorldToScreen(piston->m_JointB->Position()),
                              point = Utils::NearestPointOnLineSegment(a.XY(), b.XY(), screenPos);
        if (Distance(point.XY(), screenPos) > distance) continue;
        distance = Distance(point.XY(), screenPos);
        nearest = piston;
    }
    return nearest;
}

// To a mouse, pistons count as `thickness` times as thick as they are.
Piston* FindPistonAt(engine::Vector2 screenPos, float thickness = 1.0f) {
    if (engine::Input::IsFinger()) return FindPistonNear(screenPos);
    const engine::Ray ray = Cameras::MainCamera()->ScreenRay(screenPos);
    Piston* nearest = nullptr;
    float reach = engine::Picking::Unlimited;
    // Goes through the colliders of all edges, not just those of pistons, so that another edge in
    // front of a piston hides it.
    for (const engine::Collider* collider : engine::Picking::Colliders()) {
        // Shifts the bit of the object's layer to the lowest place: layer 3 is accepted if bit 3
        // of the mask is set.
        if (!(Utils::EDGE_LAYER_MASK >> collider->Object().layer & 1u)) continue;
        const auto piston = std::ranges::find(Pistons::m_Pistons, collider, [](const Piston* other) {
            return static_cast<const engine::Collider*>(other->m_EdgeCollider);
        });
        const bool isPiston = piston != Pistons::m_Pistons.end();
        float distance = 0.0f;
        // Only pistons are tested with the extra thickness. Other edges keep their real size, so
        // they don't cover more of a piston than the player sees.
        const bool isHit = isPiston ? (*piston)->m_EdgeCollider->IsHitBy(ray, reach, distance, thickness)
                                    : collider->IsHitBy(ray, reach, distance);
        if (!isHit || distance == reach) continue;
        // A nearer edge that isn't a piston clears the result. With a piston at distance 8 and a
        // beam at 5, the outcome is null in whichever order they come.
        nearest = isPiston ? *piston : nullptr;
        reach = distance;
    }
    return nearest;
}

// The tools and materials can't be used while the window is open.
void LockBottomBar(bool locked) {
    const GameUI* ui = GameUI::m_Instance;
    if (!ui) return;
    HighlightIcon(*ui->m_BottomBar->m_HydraulicControllerIcon, locked);
    ui->m_BottomBar->SetGameToolIconsInteractive(!locked);
    ui->m_Materials->SetIconsInteractive(!locked);
    // While the window is open, its OK button has the accent.
    SetAccent(*ui->m_TopBar->m_SimButton, !locked);
}

}  // namespace

void Panel_HydraulicsController::Created() {
    m_Window = &Object();
    m_ThreeWayJointsTogglePointerEvents->RegisterOnClickedDelegate([this] { OnThreeWayJointsToggle(); });
    // Panel_Stages calls this at the end of its Enabled, when the new copies exist. Without
    // timelines it isn't called, and the selection stays as it was.
    m_Stages->m_OnEnableCallback = [this] { SelectFirstPhase(); };
    Connect(*m_OK, this, &Panel_HydraulicsController::Close);
    Connect(*m_AddAll, this, &Panel_HydraulicsController::OnAddAll);
    Connect(*m_RemoveAll, this, &Panel_HydraulicsController::OnRemoveAll);
}

// Ends a selection or trace begun with the building tools first, since those tools are locked
// while the window is open.
void Panel_HydraulicsController::Opened() {
    Bridge::CancelSelection();
    BridgeTrace::ClearTraceLine();
    BridgeTrace::TurnOffTracing();
    BridgeJoints::RefreshThreeWaySplitJointNumberVisibility();
    BridgeJoints::SetHydraulicControllerSortOrder();

    m_ThreeWayJointsToggle->SetOn(SandboxSettings::m_ThreeWaySplitJointsEnabled);
    // Without a phase in the level, these buttons would have nothing to act on.
    SetShown(*m_AddAll, !HydraulicsPhases::m_Phases.empty());
    SetShown(*m_RemoveAll, !HydraulicsPhases::m_Phases.empty());
    FitStagesCanvas();
    m_UpdateOffIconsNextFrame = true;  // m_Stages copies the timelines only after this call
    LockBottomBar(true);
    // Comes last, so that the layout is computed with the buttons that were just shown or hidden.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
}

// Undoes what Opened changed in the joints and the bars. Anything new that Opened switches on
// needs its counterpart here. The drag is cancelled so that it can't go on when the window opens
// again.
void Panel_HydraulicsController::Closed() {
    BridgeJoints::HideHydraulicControllerTwoWaySplitUI();
    BridgeJoints::HideThreeWaySplitJointNumbers();
    BridgeJoints::SetDefaultSortOrder();
    LockBottomBar(false);
    m_Drag.Cancel();
}

void Panel_HydraulicsController::Update() {
    if (std::exchange(m_UpdateOffIconsNextFrame, false)) SetStageOffIconForAllPhases();
    // Comes before the input handling, which tests in the same frame what lies under the pointer.
    UpdateBackgroundBlocking();
    m_Drag.ProcessInput(*m_Stages, Type());
    m_Drag.ProcessCameraPan(*m_Stages);
    ProcessInput();
}

// Three timelines with 4 rows in total and a stage height of 50 give 2 * 30 + 4 * 50 + 10 = 270.
void Panel_HydraulicsController::FitStagesCanvas() {
    const engine::Vector2 units = EventTimelines::GetTotalUnitDimensions();
    const float gaps = static_cast<float>(EventTimelines::m_Timelines.size()) - 1.0f;
    m_Stages->m_RootCanvasRectTransform->SetSize(
        {units.x * m_Stages->m_StageSpacingX,
         gaps * TimelineGap + units.y * m_Stages->m_StageHeight + BottomMargin});
}

void Panel_HydraulicsController::ProcessInput() {
    // A finger selects only with a completed tap, so that it can start dragging the stages on an
    // icon without selecting it. A mouse selects when the button goes down.
    const bool isSelecting =
        engine::Input::IsFinger() ? engine::Input::IsTap() : GameInput::GetMouseButtonDown(0);
    if (isSelecting)
        if (EventUnit* unit = RaycastToGetIconUnderMouse(); unit && unit->GetHydraulicsPhase())
            SelectPhase(unit);
    // Skips only the keyboard. Choosing a phase above works regardless.
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) Close();
}

// Null clears the selection. The old unit is deselected before the new one is selected, so
// choosing the same unit again leaves it selected.
void Panel_HydraulicsController::SelectPhase(EventUnit* unit) {
    if (m_SelectedPhase) m_SelectedPhase->DeSelect();
    m_SelectedPhase = unit;
    if (unit) unit->Select();
}

void Panel_HydraulicsController::SelectFirstPhase() {
    if (EventUnit* first = m_Stages->GetFirstHydraulicsPhase()) SelectPhase(first);
}

bool Panel_HydraulicsController::SelectPiston(engine::Vector2 screenPos) {
    // The extra thickness matters only to a mouse. UpdateBackgroundBlocking tests the real
    // thickness, so behind the window's background a piston has to be hit more exactly than
    // outside it.
    Piston* piston = FindPistonAt(screenPos, ENLARGE_PISTON_COLLIDER_FACTOR);
    if (!piston) return false;
    HydraulicsController::TogglePiston(GetSelectedPhase(), piston);
    Sandbox::OnBridgeChanged();
    return true;
}

BridgeJoint* Panel_HydraulicsController::SelectSplitJoint(engine::Vector2 screenPos) {
    BridgeJoint* joint = FindJointAt(screenPos);
    // A joint that isn't split goes back to the caller with nothing toggled and no change
    // reported.
    if (!joint || !joint->m_IsSplit) return joint;
    if (joint->IsThreeWaySplitJoint())
        ProcessThreeWayJointClick(*joint, screenPos);
    else
        HydraulicsController::ToggleSplitJoint(GetSelectedPhase(), joint);
    Sandbox::OnBridgeChanged();
    return joint;
}

void Panel_HydraulicsController::ProcessThreeWayJointClick(BridgeJoint& clickedJoint,
                                                           engine::Vector2 screenPos) {
    const HydraulicsPhase* phase = GetSelectedPhase();
    const SplitJointNumber* number = BridgeJointSelectors::SplitJointNumberUnderMouse(screenPos);
    // A click on the joint but beside its numbers toggles the joint as a whole.
    if (!number) return HydraulicsController::ToggleSplitJoint(phase, &clickedJoint);

    // SelectSplitPart comes first, because the state that the joint holds afterwards is what gets
    // stored for the phase.
    clickedJoint.SelectSplitPart(number->m_SplitJointPart);
    HydraulicsController::SetSplitJointStateForPhase(phase, &clickedJoint, clickedJoint.m_SplitJointState);
    // A joint with no part left to split has nothing to do in the phase and is taken out.
    // Otherwise it is added, unless it is in the phase already.
    if (clickedJoint.m_SplitJointState == SplitJointState::NONE_SPLIT)
        HydraulicsController::RemoveSplitJointFromPhase(&clickedJoint, phase);
    else if (!HydraulicsController::PhaseAffectsSplitJoint(phase, &clickedJoint))
        HydraulicsController::AddSplitJointToPhase(&clickedJoint, phase);
}

EventUnit* Panel_HydraulicsController::RaycastToGetIconUnderMouse() const {
    static std::vector<engine::SceneObject*> hits;  // static, to allocate no memory in every frame of a press
    engine::HitTest(GameInput::GetMousePosition(), GameUI::m_Instance->m_RectTransform, hits);
    // Hits that belong to no unit, such as the background, are passed over.
    for (const engine::SceneObject* hit : hits)
        if (EventUnit* unit = hit->GetInParents<EventUnit>()) return unit;
    return nullptr;
}

// The window's background counts as part of it, even while UpdateBackgroundBlocking lets clicks through.
bool Panel_HydraulicsController::PointerIsOverPanel() const {
    // A hidden background still has a rectangle, so its position alone isn't enough to decide.
    const auto isOver = [](const engine::Image& background) {
        return background.Object().IsActiveInTree() &&
               background.Object().Get<engine::Element>()->Contains(GameInput::GetMousePosition());
    };
    return isOver(*m_Background) || isOver(*m_BackgroundBottom) || GameUI::PointerOver(StaticType());
}

void Panel_HydraulicsController::SetBackgroundBlocking(bool blocks) {
    m_Background->m_TakesHits = m_BackgroundBottom->m_TakesHits = blocks;
}

// Lets clicks through the window's background if a split joint or a piston is behind it.
void Panel_HydraulicsController::UpdateBackgroundBlocking() {
    // The search for pistons needs the camera. Without one, the background keeps its last setting.
    if (!Cameras::MainCamera()) return;
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    const BridgeJoint* joint = FindJointAt(pointer);
    // A joint that isn't split leaves the background blocking, since SelectSplitJoint would change
    // nothing for it.
    SetBackgroundBlocking(!(joint && joint->m_IsSplit) && !FindPistonAt(pointer));
}

void Panel_HydraulicsController::OnAddAll() {
    const HydraulicsPhase* phase = GetSelectedPhase();
    if (!phase) return InterfaceAudio::PlayErrorBeep();
    HydraulicsController::AddAllPistonsToPhase(phase);
    HydraulicsController::AddAllSplitJointsToPhase(phase);
    HydraulicsController::EnableNewAdditionsFromPhase(phase);
    Sandbox::OnBridgeChanged();
    // The icon stands for disabled new additions, not for an empty phase. It must match
    // m_DisableNewAdditions, from which SetStageOffIconForAllPhases sets it after the next
    // opening.
    SetStageOffIcon(*phase, false);
    InterfaceAudio::Play("ui_menu_select");
}

// The exact counterpart of OnAddAll; a step added to one usually belongs in the other too.
void Panel_HydraulicsController::OnRemoveAll() {
    const HydraulicsPhase* phase = GetSelectedPhase();
    if (!phase) return InterfaceAudio::PlayErrorBeep();
    HydraulicsController::RemoveAllPistonsFromPhase(phase);
    HydraulicsController::RemoveAllSplitJointsFromPhase(phase);
    HydraulicsController::DisableNewAdditionsFromPhase(phase);
    Sandbox::OnBridgeChanged();
    SetStageOffIcon(*phase, true);
    InterfaceAudio::Play("ui_menu_select");
}

// Passes the stage of the level; m_Stages finds the copy that is on show.
void Panel_HydraulicsController::SetStageOffIcon(const HydraulicsPhase& phase, bool isOff) {
    m_Stages->EnableOffIconForStage(EventTimelines::GetStageWithUnit(phase.Object()), isOff);
}

void Panel_HydraulicsController::SetStageOffIconForAllPhases() {
    // Entries that have no hydraulics phase are skipped.
    for (const HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (phase.m_HydraulicsPhase) SetStageOffIcon(*phase.m_HydraulicsPhase, phase.m_DisableNewAdditions);
}

// Writes the setting that Opened reads back into the toggle the next time.
void Panel_HydraulicsController::OnThreeWayJointsToggle() {
    InterfaceAudio::Play("ui_settings_toggle");
    SandboxSettings::m_ThreeWaySplitJointsEnabled = m_ThreeWayJointsToggle->IsOn();
    Profile::Save();
}

// Only hides the window. The cleanup belongs in Closed, not here.
void Panel_HydraulicsController::Close() {
    InterfaceAudio::Play("ui_window_close");
    SetShown(*this, false);
}
