#include "progress/tutorial/TutorialScripts.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/actuators/EdgeSlider.h"
#include "bridge/actuators/SliderDrag.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/BindingType.h"
#include "progress/CampaignTutorial.h"
#include "progress/tutorial/TutorialHints.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "view/CameraInterpolate.h"
#include "view/PointsOfView.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector2;

namespace TutorialScripts {
namespace {

constexpr Vector2 JointToMove{2.75f, 6.0f}, MovedJoint{3.25f, 6.25f};
// Number of edges once the two blocking ones (EdgesToDelete) are gone.
constexpr int NumDrawbridgeEdges = 38;
constexpr float ZoomSeconds = 1.0f;

TutorialHints& Hints() {
    return *CampaignTutorial::Hints();
}

bool IsInSimState() {
    return GameStateManager::GetState() == GameState::SIM;
}

void EnsureToolMode(GameToolModeType mode) {
    if (GameToolMode::GetMode() != mode) GameToolMode::SetMode(mode);
}

void SetSpeedBelowDefault(int steps) {
    Bridge::m_SimulationSpeedIndex = Bridge::DEFAULT_SIMULATION_SPEED_INDEX - steps;
    GameUI::m_Instance->m_TopBar->SetSimSpeedLabel(Bridge::GetTimeScaleForSimulation());
}

const PointOfView& GetSimView() {
    return *PointsOfView::GetPointOfView(PointOfViewType::SIM_CENTER);
}

// A close-up in slow motion. The new speed takes effect when the run starts, after the camera has arrived.
void ZoomIn(Vector2 position, float orthographicSize) {
    SetSpeedBelowDefault(1);
    CameraInterpolate::SlerpTo(position, {position, -GameSettings::CamDistFromPivot()}, GetSimView().m_Rot,
                               orthographicSize, ZoomSeconds, true);
}

void ZoomOut(float orthographicSize) {
    SetSpeedBelowDefault(0);
    GameStateSim::UnPause();
    Bridge::SetPitchForSimulation();
    const PointOfView& view = GetSimView();
    CameraInterpolate::SlerpTo(view.m_Pivot, view.m_Pos, view.m_Rot, orthographicSize, ZoomSeconds, true);
}

// The basic tutorial.

bool FailureIsShown() {
    Panel_LevelFailed& failure = *GameUI::m_Instance->m_LevelFailed;
    // The player can't stop this run, so end it here when a vehicle is stuck and the level would go on
    // forever.
    if (Bridge::IsSimulating() && GameStateSim::m_LevelHung) failure.Open();
    return IsShown(failure);
}

bool FailureIsClosed() {
    return !IsShown(*GameUI::m_Instance->m_LevelFailed);
}

bool WatchWeakJointFail() {
    // `Over` is the value of the timer after the close-up.
    constexpr float CloseUpSeconds = 3.5f, Over = 100.0f;
    if (IsInSimState()) {
        float& timer = Hints().m_AutozoomTimer;
        if (timer <= 0.0f) {
            ZoomIn(JointToDelete, 4.0f);
        } else if (timer > CloseUpSeconds && timer < Over) {
            timer = Over;
            ZoomOut(GameSettings::TutorialOrthographicSize());
        }
        timer += engine::Time::UnscaledFrameTime();
    }
    return FailureIsShown();
}

bool WeakJointIsSelected() {
    EnsureToolMode(GameToolModeType::SELECT);
    const auto& joints = BridgeSelectionSet::m_Joints;
    if (joints.size() == 1 && IsJointToDelete(joints[0]) &&
        std::ssize(BridgeSelectionSet::m_Edges) == BridgeEdges::GetNumEdgesConnectedToJoint(joints[0]))
        return true;
    BridgeSelectionSet::CancelSelection();
    return false;
}

// A click beside the delete button clears the selection. Select the joint again, because the next stages need
// it deleted.
bool WeakJointIsDeleted() {
    BridgeJoint* joint = BridgeJoints::GetJointAtPoint(JointToDelete);
    if (!joint) return true;
    if (BridgeSelectionSet::IsEmpty()) BridgeSelectionSet::SelectJointAndConnectedEdges(joint);
    return false;
}

bool JointHasArrived() {
    constexpr float MaxDistance = 0.1f;
    EnsureToolMode(GameToolModeType::MOVE);
    for (BridgeJoint* joint : BridgeJoints::m_Joints) {
        // Only one joint passes this test: the free corner of the first triangle.
        if (!joint->IsActive() || joint->m_IsAnchor || CampaignTutorial::BlockMoveJoint(joint)) continue;
        const bool hasArrived = Distance(joint->Position().XY(), MovedJoint) < MaxDistance;
        if (!hasArrived && joint == BridgeJointMovement::m_SelectedJoint) continue;
        if (!hasArrived && !IsSamePoint(joint->Position().XY(), JointToMove)) ShowTryAgainMessage();
        // A joint that was dropped anywhere else goes back to where the hint starts.
        joint->m_BuildPos = {hasArrived ? MovedJoint : JointToMove, joint->Position().z};
        joint->GetTransform().SetPosition(joint->m_BuildPos);
        if (!hasArrived) continue;
        BridgeJointMovement::FinalizeMovement();
        Hints().RemoveGhostJoint(MovedJoint);
        return true;
    }
    return false;
}

std::vector<TutorialStage> BasicScript() {
    using enum BridgeMaterialType;
    using enum TutorialStage::Tool;
    using Key = BindingType;
    using Mode = GameToolModeType;
    const Vector2 left(2.0f, 5.0f), road1(4.0f, 5.0f), road2(6.0f, 5.0f), right(8.0f, 5.0f);
    const Vector2 middleTip(5.0f, 6.5f), rightTip(6.75f, 6.25f);
    return {
        // Stages 0 to 5: a road and three triangles. The first triangle isn't connected to the others, so the
        // bridge fails.
        {.button = "Button_Road",
         .key = Key::SELECT_ROAD,
         .hidesPip = true,
         .objective = [] { return Bridge::m_BuildMaterialType == ROAD; }},
        {.material = ROAD,
         .ghostJoints = {road1, road2},
         .ghostEdges = {{left, road1}, {road1, road2}, {road2, right}}},
        {.button = "Button_Wood",
         .key = Key::SELECT_WOOD,
         .objective = [] { return Bridge::m_BuildMaterialType == WOOD; }},
        {.button = "Button_Wood",
         .material = WOOD,
         .ghostJoints = {JointToMove, middleTip, rightTip},
         .ghostEdges = {{left, JointToMove},
                        {JointToMove, road1},
                        {road1, middleTip},
                        {middleTip, road2},
                        {road2, rightTip},
                        {rightTip, right},
                        {rightTip, middleTip}}},
        {.button = "Button_StartSim", .key = Key::START_SIM, .objective = FailureIsShown},
        {.objective = FailureIsClosed},

        // Stages 6 to 10: two beams close the gap, but they form a shape with four sides, which folds.
        {.button = "Button_Wood",
         .material = WOOD,
         .ghostJoints = {JointToDelete},
         .ghostEdges = {{JointToMove, JointToDelete}, {JointToDelete, middleTip}}},
        {.button = "Button_StartSim", .key = Key::START_SIM, .objective = WatchWeakJointFail},
        {.objective = FailureIsClosed},
        // Stages 9 and 10 end at once. They only keep the numbers of the later stages, which name the texts.
        {.enter =
             [] {
                 SetSpeedBelowDefault(0);
                 CampaignTutorial::LoadNextStage();
             }},
        {.objective = [] { return true; }},

        // Stages 11 to 17: the player deletes the fourth corner and makes a triangle instead.
        {.button = "Button_SelectionTool",
         .objective = [] { return GameToolMode::GetMode() == Mode::SELECT; }},
        {.tool = Select,
         .enter = [] { Hints().m_SelectionBox->Show(true); },
         .objective = WeakJointIsSelected},
        {.button = "Button_Delete",
         .key = Key::DELETE_SELECTION,
         .enter = [] { GameToolMode::SetModeWithoutSelectionCancel(Mode::BUILD); },
         .objective = WeakJointIsDeleted},
        {.button = "Button_MoveMode",
         .hidesPip = true,
         .objective = [] { return GameToolMode::GetMode() == Mode::MOVE; }},
        {.tool = Move,
         .ghostJoints = {MovedJoint},
         .enter = [] { Hints().m_MoveJointTween->Show(true); },
         .objective = JointHasArrived},
        {.button = "Button_Wood",
         .material = WOOD,
         .ghostEdges = {{MovedJoint, middleTip}},
         .enter = [] { GameToolMode::SetMode(Mode::BUILD); }},
        {.button = "Button_StartSim", .key = Key::START_SIM},
    };
}

// The hydraulics tutorial.

void SelectHydraulics() {
    InterfaceAudio::Play("ui_menu_accept");
    GameUI::m_Instance->m_Materials->SelectMaterial(BridgeMaterialType::HYDRAULICS);
}

// Points the arrow along the piston, because a piston's slider is dragged beyond the end to which the piston
// was drawn.
void AimSliderArrow() {
    TutorialHint& arrow = *Hints().m_MoveHydroSliderTween;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsPiston() || edge->GetTransform().Position().x <= JointToSplit.x) continue;
        arrow.GetTransform().SetAngle(edge->CalculateAngle());
        arrow.m_MoveToPos = arrow.m_StartPos + (edge->m_JointB->Position() - edge->m_JointA->Position()).XY();
    }
    Hints().AddJoint(arrow.m_MoveToPos);
    arrow.Show(true);
}

// When the slider is near its end position, moves it there and ends the drag.
bool SliderIsAtItsEnd() {
    const Vector2 end = Hints().m_MoveHydroSliderTween->m_MoveToPos;
    EdgeSlider* slider = SliderDrag::m_SliderFollowingMouse;
    if (!slider || !IsNearGhostJoint(slider->GetTransform().Position().XY(), end)) return false;
    slider->SetNormalizedValue(1.0f);
    SliderDrag::ForceStopSliderFollowingMouse();
    Hints().RemoveGhostJoint(end);
    return true;
}

bool BlockingEdgesAreDeleted() {
    EnsureToolMode(GameToolModeType::SELECT);
    const auto exists = [](const Vector2& middle) {
        return std::ranges::any_of(BridgeEdges::m_Edges,
                                   [&](const BridgeEdge* edge) { return FindEdgeToDelete(edge) == &middle; });
    };
    Hints().m_SelectionLeftHydro->Show(exists(EdgesToDelete[0]));
    Hints().m_SelectionRightHydro->Show(exists(EdgesToDelete[1]));
    return BridgeEdges::GetNumActiveEdges() == NumDrawbridgeEdges;
}

void LookAtHinge() {
    ZoomIn(Hints().m_JointRotationTransform->transform.Position().XY(), 5.0f);
    Hints().m_JointRotationTransform->SetActive(true);
}

// The tutorial goes on with the player's next press, or by itself after 12 seconds.
bool HingeWasSeen() {
    Hints().m_AutozoomTimer += engine::Time::UnscaledFrameTime();
    return engine::Input::AnyKeyWentDown() || Hints().m_AutozoomTimer > 12.0f;
}

std::vector<TutorialStage> HydraulicsScript() {
    using enum TutorialStage::Tool;
    using Key = BindingType;
    using Mode = GameToolModeType;
    return {
        {.objective = engine::Input::AnyKeyWentDown},
        {.button = "Button_Hydraulics",
         .material = BridgeMaterialType::HYDRAULICS,
         .ghostEdges = {{{5.0f, 8.75f}, {8.0f, 7.0f}}, {{14.5f, 5.5f}, {13.0f, 8.75f}}},
         .enter = SelectHydraulics},
        {.tool = Slider, .enter = AimSliderArrow, .objective = SliderIsAtItsEnd},
        {.key = Key::SPLIT_JOINT,
         .tool = Split,
         .hidesPip = true,
         .objective = [] { return BridgeJoints::GetNumSplitJoints() > 0; }},
        {.button = "Button_Delete",
         .altButton = "Button_SelectionTool",
         .key = Key::DELETE_SELECTION,
         .tool = Select,
         .hidesPip = true,
         .objective = BlockingEdgesAreDeleted},
        {.button = "Button_StartSim",
         .key = Key::START_SIM,
         .hidesPip = true,
         .enter = [] { GameToolMode::SetMode(Mode::BUILD); },
         .objective = IsInSimState},
        {.hidesPip = true, .enter = LookAtHinge, .objective = HingeWasSeen},
        {.hidesPip = true, .enter = [] { ZoomOut(GetSimView().m_OrthographicsSize); }},
    };
}

}  // namespace

std::span<const TutorialStage> Stages(TutorialType type) {
    static const std::vector<TutorialStage> basic = BasicScript(), hydraulics = HydraulicsScript();
    return type == TutorialType::Basic ? basic : hydraulics;
}

void ShowTryAgainMessage() {
    constexpr float Seconds = 5.0f;
    ScreenMessage::ShowFailureReason(Localize::Get("UI_LESSON_TRY_AGAIN"), Seconds);
}

bool IsSamePoint(Vector2 a, Vector2 b) {
    return Utils::ApproximatelyEquals(a, b, 100.0f);  // equal when rounded to centimetres
}

bool IsNearGhostJoint(Vector2 position, Vector2 ghostJoint) {
    return Distance(position, ghostJoint) < GameSettings::NodeDiameter();
}

// Compares the position, not the number of edges: the player may have attached more than the stage asked for.
bool IsJointToDelete(const BridgeJoint* joint) {
    return joint && IsSamePoint(joint->Position().XY(), JointToDelete);
}

const Vector2* FindEdgeToDelete(const BridgeEdge* edge) {
    if (!edge || !edge->IsActive()) return nullptr;
    for (const Vector2& middle : EdgesToDelete)
        if (IsSamePoint(edge->GetTransform().Position().XY(), middle)) return &middle;
    return nullptr;
}

}  // namespace TutorialScripts
