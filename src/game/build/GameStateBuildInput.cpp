#include <utility>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/PointerDrag.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/platform/Fingers.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "records/bridge/BridgeMaterialType.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "view/GameUIBase.h"
#include "view/audio/InterfaceAudio.h"

// The part of GameStateBuild for keys and pointer. The order in ProcessInput matters: several functions react
// to the same press, and each depends on what those before it have done.

namespace {

constexpr BindingType Draw = BindingType::DRAW_BUILD_PAN;

bool InMode(GameToolModeType mode) {
    return GameToolMode::GetMode() == mode;
}

bool CanBePressed(const engine::Button* button) {
    return button->Object().IsActiveInTree() && button->IsInteractable();
}

// Whether the key was pressed and its action is allowed. Beeps if it isn't.
bool PressedAndAllowed(BindingType key, bool isAllowed) {
    if (!GameInput::JustPressed(key)) return false;
    if (!isAllowed) InterfaceAudio::PlayErrorBeep();
    return isAllowed;
}

void ProcessEraser() {
    if (!InMode(GameToolModeType::ERASE)) return;
    const engine::Vector2 pointer = engine::Input::PointerPosition();
    if (GameInput::JustPressedRaw(Draw)) {
        Bridge::InitPreviousErasePos(pointer);
        BridgeActions::FlushRecording();
    }
    // Wait until a finger moves, because it may be the first of two, or a resting thumb. Nothing gets lost,
    // as Bridge::Erase covers the whole line since the press.
    const bool isErasing = GameInput::IsDown(Draw) && !engine::Input::IsStill();
    // Also erase on release, so that the end of a quick stroke isn't missed.
    const bool isReleased = GameInput::JustReleased(Draw) && !engine::Input::WasPressCancelled();
    const bool isOneFinger =
        engine::Input::Touches().size() <= 1 && GameStateBuild::m_TouchCountPreviousFrame <= 1;
    const bool canErase = isOneFinger && !BridgeTrace::IsFilling();
    if ((isErasing || isReleased) && canErase) Bridge::Erase(pointer);
    const bool canBecomeTap = engine::Input::IsFinger() && !engine::Input::HasExceededTapRadius();
    if (GameInput::IsDown(Draw) && canBecomeTap && canErase) Bridge::HighlightUnderEraser(pointer);
    if (!GameInput::IsDown(Draw)) BridgeActions::FlushRecording();
}

void ProcessSelectionSetInput(Panel_Selection& panel) {
    if (engine::Input::WentDown(engine::KeyCode::Escape)) {
        if (CampaignTutorial::IsRunning()) return;
        Bridge::CancelSelection();
        return ClipboardManager::ClearClipboard();
    }
    if (GameInput::JustPressed(BindingType::DELETE_SELECTION)) panel.OnDelete();
    if (GameInput::JustPressed(BindingType::COPY_SELECTION)) panel.OnCopy();
    if (GameInput::JustPressed(BindingType::CUT_SELECTION)) panel.OnCut();
}

void ProcessClipboardInput(Panel_Clipboard& panel) {
    if (GameInput::JustPressed(BindingType::FLIP_HORIZONTAL)) panel.OnFlipHoriz();
    if (GameInput::JustPressed(BindingType::FLIP_VERTICAL)) panel.OnFlipVert();
}

void ProcessMaterialsInput(Panel_Materials& panel) {
    using enum BridgeMaterialType;
    const struct {
        BindingType key;
        BridgeMaterialType material;
        bool isAllowed;
    } keys[] = {{BindingType::SELECT_ROAD, ROAD, true},
                {BindingType::SELECT_WOOD, WOOD, Budget::m_AllowWood},
                {BindingType::SELECT_STEEL, STEEL, Budget::m_AllowSteel},
                {BindingType::SELECT_HYDRAULICS, HYDRAULICS, Budget::m_AllowHydraulic},
                {BindingType::SELECT_ROPE, ROPE, Budget::m_AllowRope},
                {BindingType::SELECT_CABLE, CABLE, Budget::m_AllowCable},
                {BindingType::SELECT_SPRING, SPRING, Budget::m_AllowSpring}};
    for (const auto& [key, material, isAllowed] : keys) {
        if (!GameInput::JustPressed(key)) continue;
        if (!isAllowed || Budget::HasZeroBudget(material))
            return Panel_Materials::ShowUnavailableMessage(material);
        if (HydraulicsControllerWindow::IsOpen()) return InterfaceAudio::PlayErrorBeep();
        if (material != ROAD) return panel.OnMaterial(material);
        return panel.GetRoadForKey() == ROAD ? panel.OnRoad() : panel.OnReinforcedRoad();
    }
}

void ProcessTraceKeys(Panel_BottomBar& bar, Panel_TraceTool& panel) {
    if (PressedAndAllowed(BindingType::TRACE_START, !HydraulicsControllerWindow::IsOpen())) bar.OnTraceTool();
    if (GameInput::JustPressed(BindingType::TRACE_CLEAR)) panel.OnClear();
    if (PressedAndAllowed(BindingType::TRACE_FILL, BridgeTrace::IsTraceLinePlaced())) panel.OnFill();
    if (PressedAndAllowed(BindingType::TRACE_SHAPE, CanBePressed(panel.m_Shape))) panel.OnShape();
    const bool canFlip = BridgeTrace::IsTracingActive() && BridgeTrace::IsTraceLinePlaced();
    if (!ClipboardManager::ReadyToPaste() && PressedAndAllowed(BindingType::FLIP_HORIZONTAL, canFlip))
        panel.OnFlip();
    const bool isLocked = CanBePressed(panel.m_TangentsLocked);
    if (PressedAndAllowed(BindingType::TRACE_LOCK_TANGENTS, isLocked || CanBePressed(panel.m_TangentsFree)))
        isLocked ? panel.OnTangentsLocked() : panel.OnTangentsFree();
}

void ProcessShortcuts(const GameUI& ui) {
    Panel_TopBar& bar = *ui.m_TopBar;
    if (GameInput::JustPressed(BindingType::MULTI_SELECT)) {
        BridgeJointPlacement::CancelSelection();
        InterfaceAudio::Play("ui_build_select");
    }
    if (GameInput::JustPressed(BindingType::GRID))
        Profile::m_GridEnabled ? bar.OnGridSelected() : bar.OnGrid();
    ProcessTraceKeys(*ui.m_BottomBar, *ui.m_TraceTool);
    if (GameInput::JustPressed(BindingType::SPLIT_JOINT)) {
        BridgeJoint* joint = BridgeJointPlacement::m_SelectedJoint ? BridgeJointPlacement::m_SelectedJoint
                                                                   : BridgeJointPlacement::m_HoverJoint;
        if (joint) BridgeJointPlacement::ProcessDoubleClickOnJoint(*joint);
    }
    if (GameInput::JustPressed(BindingType::START_SIM)) bar.OnSim();
    if (GameInput::JustPressed(BindingType::SANDBOX_BUILD_SIM_CYCLE) &&
        GameManager::GetGameMode() == GameMode::SANDBOX)
        bar.OnEdit();
    if (GameInput::JustPressed(BindingType::AUTO_TRIANGULATE))
        Profile::m_AutoTriangulateEnabled ? bar.OnAutoTriangulateSelected() : bar.OnAutoTriangulate();
}

PointerMode ChoosePointerMode() {
    if (!BridgeTrace::IsFilling()) {
        if (InMode(GameToolModeType::MOVE) && !CampaignTutorial::BlockMoveAction()) return PointerMode::MOVE;
        if (InMode(GameToolModeType::ERASE)) return PointerMode::ERASE;
    }
    const bool toggles = GameInput::IsDown(BindingType::MULTI_SELECT) && ActivePanels::None();
    return toggles ? PointerMode::SELECT_TOGGLE : PointerMode::NORMAL;
}

// The fingers of a pinch never land at exactly the same time, so the first one may have begun something. This
// takes it back.
void ProcessPinch() {
    if (!engine::Input::IsPinch()) return;
    BridgeJointPlacement::CancelSelection();
    BridgeJointPlacement::ClearDoubleClickTimer();
    BridgeJointMovement::CancelMovement();
    SliderDrag::CancelSliderDrag();
}

void ProcessRelease() {
    const BridgeJoint* below = BridgeJointPlacement::GetJointUnderPos(GameInput::GetMousePosition());
    Bridge::ProcessBuildAction();
    BridgeJoint* selected = BridgeJointPlacement::m_SelectedJoint;
    // If the pointer has left the pressed joint, or has drawn an edge, this was no click, so the next press
    // can't be the second one of a double click.
    const BridgeJoint* pressed = BridgeJointPlacement::m_LastClickedJoint;
    if (below != pressed || (selected && selected != pressed)) BridgeJointPlacement::ClearDoubleClickTimer();
    if (selected) BridgeJointPlacement::DeSelectJoint(*selected);
}

// Both the press and its release call ProcessBuildAction: the press starts an edge, the release ends it.
void ProcessPointer() {
    GameUIBase::SetPointerMode(ChoosePointerMode());
    const bool isMoving = GameUIBase::GetPointerMode() == PointerMode::MOVE;
    if (isMoving && BridgeJointPlacement::m_SelectedJoint) BridgeJointPlacement::CancelSelection();
    const bool isInterrupted = GameInput::JustPressed(BindingType::SELECT_INTERRUPT);
    if (isInterrupted) BridgeJointPlacement::ClearDoubleClickTimer();

    // A drag that was interrupted builds nothing.
    const bool isReleased = GameInput::JustReleased(Draw) && !engine::Input::WasPressCancelled();
    if (isReleased && GameStateBuild::CanProcessBuildAction()) ProcessRelease();
    if (GameInput::JustPressed(Draw) && GameStateBuild::CanProcessBuildAction()) Bridge::ProcessBuildAction();
    if (GameInput::JustReleased(Draw) && BridgeTrace::TracingFollowsMouse()) BridgeTrace::ProcessButtonUp();
    if (isInterrupted && isMoving && !engine::IsPointerOverInterface()) {
        BridgeJointMovement::ProcessClick(GameInput::GetMousePosition());
        GameStateBuild::m_ignoreNextSelection = true;
    }
}

void ProcessSelectTool() {
    if (!InMode(GameToolModeType::SELECT) || ClipboardManager::ReadyToPaste()) return;
    if (GameInput::JustPressed(Draw)) {
        BridgeJointPlacement::CancelSelection();
        if (!HydraulicsControllerWindow::IsOpen() && !CampaignTutorial::BlockGroupSelect())
            GroupSelect::Start(GameInput::GetMousePosition());
    }
    if (!GameInput::JustReleased(Draw)) {
        if (!GameInput::IsDown(Draw)) GroupSelect::Cancel();
        return;
    }
    if (std::exchange(GameStateBuild::m_ignoreNextSelection, false)) return;
    if (engine::Input::WasPressCancelled()) return GroupSelect::Cancel();
    if (GroupSelect::IsActive())
        GameToolMode::ApplyGroupSelect(GameUIBase::GetPointerMode() == PointerMode::SELECT_TOGGLE);
    else
        Bridge::ProcessSelectAction();
    GroupSelect::Cancel();
}

}  // namespace

void GameStateBuild::ProcessInput() {
    const GameUI& ui = *GameUI::m_Instance;
    if (GameStateCommonInput::IgnoreKeyboardInput() || ui.m_PauseMenu->Object().IsActiveInTree())
        return GameUIBase::SetPointerMode(PointerMode::NORMAL);
    ProcessEraser();
    if (!BridgeSelectionSet::IsEmpty()) ProcessSelectionSetInput(*ui.m_Selection);
    if (ClipboardManager::ReadyToPaste()) ProcessClipboardInput(*ui.m_Clipboard);
    ProcessMaterialsInput(*ui.m_Materials);
    ProcessShortcuts(ui);
    ProcessPointer();
    ProcessSelectTool();
    ProcessPinch();
}

// Cancels a drag whose button isn't held any more although no release has arrived. That happens if it ends
// over a toolbar or a window, or if the screen loses the finger.
void GameStateBuild::CancelDragWithoutRelease() {
    if (PointerDrag::MustEnd() && InMode(GameToolModeType::ERASE)) BridgeActions::FlushRecording();
    if (BridgeJointPlacement::m_SelectedJoint && (!GameInput::IsDown(Draw) || PointerDrag::MustEnd()))
        BridgeJointPlacement::CancelSelection();
}

// Whether a press or release at the pointer may build something. A single slider under the pointer doesn't
// prevent that, because an edge may end there.
bool GameStateBuild::CanProcessBuildAction() {
    const bool isOverTwoSliders =
        Pistons::MouseIsOverPistonSlider() && BridgeSprings::MouseIsOverSpringSlider();
    return !engine::IsPointerOverInterface() && !isOverTwoSliders;
}
