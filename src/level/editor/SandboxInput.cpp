/*
 * Turns presses, releases and held keys into selecting, dragging, placing and deleting in the
 * level editor. UpdateManual first ends drags that have lost their press and looks after pinches
 * and new items, then runs ProcessInput, which reads the keys and passes the pointer on. A press
 * goes to ProcessLeftClick or ProcessRightClick, its release to EndPress or EndSelectionBox. The
 * two halves share m_ignoreNextSelection, IsDoublePress and the drag state of SandboxSelectionSet,
 * so a release has to be handled before these are reset.
 */
#include "level/editor/SandboxInput.h"

#include <optional>
#include <utility>
#include <vector>

#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "engine/platform/Fingers.h"
#include "engine/ui/Interface.h"
#include "engine/ui/PressOwner.h"
#include "foundation/Localize.h"
#include "game/GameStateSandbox.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "input/HoldRepeat.h"
#include "input/PointerEvents.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "sim/water/WaterBlock.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/widgets/DoubleClickDetector.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"

using engine::Vector2;

namespace {

using Selection = SandboxSelectionSet;

EditorScoped<DoubleClickDetector> LastPress{};
// Set when the button goes down and read by EndPress when it comes up.
EditorScoped<bool> IsDoublePress{false};
// The selection before the current press, to be restored if the press turns out to be half of a pinch.
EditorScoped<std::optional<std::vector<engine::Ref<SandboxItem>>>> SelectedBeforePress{};

bool IsToggling() {
    return GameUIBase::GetPointerMode() == PointerMode::SELECT_TOGGLE;
}

// While this is true, the pointer only moves the handles of the selected ramp or custom shape.
bool IsEditingHandles() {
    return SandboxInput::EditingRampSpline() || SandboxInput::EditingCustomShape();
}

// Asked at the release. It is false if the press has already selected its item, because
// ProcessLeftClick then sets m_ignoreNextSelection.
bool IsClickInLevel() {
    return engine::IsLevelPressed() && !SandboxInput::m_ignoreNextSelection &&
           !engine::Input::WasPressCancelled() && !engine::IsPointerOverInterface();
}

bool ReleaseMaySelect() {
    return IsClickInLevel() && !Selection::SelectionFollowsMouse();
}

// Ends a press outside the selection mode. What kind of press it was is worked out before anything
// is changed: PlaceNewItem clears m_NewUnPlacedItem, and CancelSelectionFollowingMouse ends the
// drag that the flags ask about.
void EndPress(Vector2 pointer) {
    // A player who only pans may want to leave the selected item behind.
    const bool isPan =
        !SandboxItems::m_NewUnPlacedItem && !Selection::SelectionFollowsMouse() && !IsClickInLevel();
    const bool hasDragged = Selection::SelectionFollowsMouse() && Selection::SelectionSetHasMoved();
    // A new item that wasn't dragged into the level gets its place from the game.
    const bool isPlacedByGame = SandboxItems::IsNewItemOverInterface(SandboxItems::m_NewUnPlacedItem);
    // The press was on an item that is already selected, and isn't the second half of a double click.
    const bool clicksAgain = Selection::SelectionFollowsMouse() && !IsDoublePress;
    // Comes before CancelSelectionFollowingMouse, as the movement can only be finished while the
    // selection still follows the pointer.
    if (Selection::SelectionFollowsMouse()) Selection::FinalizeMovement();
    if (SandboxItems::m_NewUnPlacedItem) {
        SandboxItems::PlaceNewItem();
    } else if (IsClickInLevel() && !hasDragged) {
        // Reached for presses that ProcessLeftClick left undecided, such as one on a locked item,
        // or one on a selected item while toggling. A press that started a drag is left out, since
        // the selection still follows the pointer here.
        if (ReleaseMaySelect()) SandboxInput::ProcessSelectAction(pointer);
        if (clicksAgain) SandboxItems::SelectNextUnderPos(pointer);
        // A click on an empty place clears the selection, but not while toggling, where a near
        // miss would lose everything selected so far.
        if (!SandboxItems::GetItemUnderPos(pointer) && !IsToggling()) Selection::CancelSelection();
    }
    Selection::CancelSelectionFollowingMouse();
    Sandbox::m_AllowedToPanCamera = false;
    // If the interface covers the item, move the camera until the item can be seen.
    const SandboxItem* selected = Selection::GetSelectedItem();
    if (!selected || isPan) return;
    isPlacedByGame ? GameStateSandbox::PanToNewItem(*selected) : GameStateSandbox::PanTo(*selected);
}

void EndSelectionBox(Vector2 pointer) {
    if (GroupSelect::IsActive() && !engine::Input::WasPressCancelled()) {
        // Without toggling, the box replaces the selection; with it, the old selection has to
        // survive until SelectAllInRect.
        if (!IsToggling()) Selection::CancelSelection();
        Selection::SelectAllInRect(GroupSelect::GetRect(), IsToggling());
        if (Selection::MultipleItemsSelected() && Selection::ContainsType<TerrainIsland>())
            ScreenMessage::ShowEditorHint(Selection::ContainsType<WaterBlock>()
                                              ? "UI_GROUND_AND_WATER_IN_FRAME"
                                              : "UI_GROUND_IN_FRAME");
    } else if (ReleaseMaySelect()) {
        SandboxInput::ProcessSelectAction(pointer);
    }
    GroupSelect::Cancel();
    Sandbox::m_AllowedToPanCamera = true;
    // The mode stays on while nothing is selected, so that the player can draw another box
    // straight away.
    if (!Selection::IsEmpty()) Panel_TopBar::ForceDisableSandboxSelectionMode();
}

void ProcessPointer() {
    const Vector2 pointer = GameInput::GetMousePosition();
    // A function, because EndSelectionBox may end the mode.
    const auto drawsBox = Panel_TopBar::IsInSandboxSelectionMode;
    // The release is handled before the press. If both come in one frame, the old press ends
    // first, and Reset can't clear a flag that the new one has just set.
    if (GameInput::GetMouseButtonUp(0)) {
        if (drawsBox())
            EndSelectionBox(pointer);
        else if (!IsEditingHandles())
            EndPress(pointer);
        SandboxInput::Reset();
    }
    if (GameInput::GetMouseButtonDown(0)) {
        if (drawsBox()) Sandbox::m_AllowedToPanCamera = false;
        drawsBox() ? SandboxInput::ProcessRightClick(pointer) : SandboxInput::ProcessLeftClick(pointer);
    }
    // Runs after the press has been handled, so a drag that started in this frame is already
    // known.
    if (GameInput::GetMouseButton(0) && !drawsBox()) Selection::MaybeMoveSelectionWithPointer();
}

// A pinch selects nothing. Undoes what the first finger has selected before the second one landed.
void RestoreSelection() {
    // Taking the value out makes this happen once per pinch: later frames of the same pinch find
    // nothing and return.
    const auto before = std::exchange(SelectedBeforePress, {});
    if (!before || *before == Selection::m_Items) return;
    Selection::m_Items = *before;
    GameUI::m_Instance->m_SandboxMenu->MaybeActivateEditSubmenu();
}

// Cancels the current drag, if there is one: selected items and timeline icons go back, a new item is
// discarded. Returns false if nothing is being dragged; only then does Escape close a tray or open the menu.
bool CancelDrag() {
    if (Selection::SelectionFollowsMouse()) {
        Selection::CancelMovement();
    } else if (SandboxItems::m_NewUnPlacedItem) {
        SandboxItems::CancelNewItem();
    } else if (EventEditor::IsIconMoving()) {
        EventEditor::CancelDrag();
    } else {
        return false;
    }
    // The button is still down during a drag, so the press is cancelled along with it.
    engine::CancelLevelPresses();
    engine::Input::ConsumePress(engine::KeyCode::Escape);
    return true;
}

MovementConstraint HeldConstraint() {
    // If both keys are held, the horizontal constraint wins.
    if (GameInput::IsDown(BindingType::HORIZONTAL_CONSTRAINT)) return MovementConstraint::X_AXIS;
    return GameInput::IsDown(BindingType::VERTICAL_CONSTRAINT) ? MovementConstraint::Y_AXIS
                                                               : MovementConstraint::NONE;
}

}  // namespace

void SandboxInput::UpdateManual() {
    const bool isIgnored = GameStateCommonInput::IgnoreKeyboardInput();
    // The frame of the release still counts as pressed. Otherwise FinalizeMovement would end the
    // drag in the next line, and EndPress could no longer tell a drag or a second click from a
    // first one.
    const bool isPressed = GameInput::GetMouseButton(0) || GameInput::GetMouseButtonUp(0);
    if (isIgnored || !isPressed || !engine::IsLevelPressed()) FinalizeMovement();
    // The copy is renewed only while no button is held, so it stays as it was before the press
    // until the pinch is noticed.
    if (engine::Input::IsPinch())
        RestoreSelection();
    else if (!engine::Input::IsMouseHeld(0))
        SelectedBeforePress = Selection::m_Items;
    // Place a new item here if EndPress can't, because a window is open or Control is held. Otherwise the
    // item would follow the pointer although no button is pressed.
    if (!engine::Input::IsMouseHeld(0) && (isIgnored || !GameInput::GetMouseButtonUp(0)))
        SandboxItems::PlaceNewItem();
    if (isIgnored) {
        if (GameInput::GetMouseButtonUp(0)) Reset();  // this press was on the button that opened the window
        return;
    }
    ProcessInput();
    GameStateCommonInput::Process();
    UpdateContinuousHold();
}

// UpdateManual calls this in every frame without a press in the level, so it has to do no harm
// when nothing is being dragged.
void SandboxInput::FinalizeMovement() {
    if (Selection::SelectionFollowsMouse()) Selection::FinalizeMovement();
    Selection::CancelSelectionFollowingMouse();
    GroupSelect::Cancel();
}

void SandboxInput::FinalizeDrag() {
    if (!IsDragging()) return;
    FinalizeMovement();
    SandboxItems::PlaceNewItem();
    // The button may still be held; its release would otherwise count as a click and could change
    // the selection.
    IgnoreNextSelection();
}

bool SandboxInput::IsDragging() {
    return Selection::SelectionFollowsMouse() || SandboxItems::m_NewUnPlacedItem;
}

bool SandboxInput::EditingRampSpline() {
    return GameUI::m_Instance->m_SandboxEditRampSpline->IsActiveAndEnabled();
}

bool SandboxInput::EditingCustomShape() {
    return GameUI::m_Instance->m_SandboxEditCustomShapeTools->IsActiveAndEnabled();
}

void SandboxInput::ProcessInput() {
    using enum BindingType;
    const GameUI& ui = *GameUI::m_Instance;
    if (GameStateCommonInput::IgnoreKeyboardInput()) return;
    // Comes before the check of the pause menu, so that Escape still works while the menu is open,
    // and the rest is skipped if Escape has just opened it.
    if (engine::Input::WentDown(engine::KeyCode::Escape) && !CancelDrag())
        GameStateCommonInput::ProcessEscapeKeypress();
    if (ui.m_PauseMenu->IsActiveAndEnabled()) return;

    m_ForceIgnoreGrid = GameInput::IsDown(MOVE_OFF_GRID);
    // Has to be set before ProcessPointer, where IsToggling reads this mode for presses and
    // releases.
    GameUIBase::SetPointerMode(GameInput::IsDown(MULTI_SELECT) ? PointerMode::SELECT_TOGGLE
                                                               : PointerMode::NORMAL);
    if (GameInput::JustPressed(DELETE_SELECTION) && !EditingCustomShape()) ProcessDelete();
    ProcessPointer();
    // Comes after ProcessPointer, so a release in the same frame has ended its drag before the
    // simulation starts.
    if (GameInput::JustPressed(START_SIM)) ui.m_TopBar->OnSim();
    if (GameInput::JustPressed(SANDBOX_BUILD_SIM_CYCLE)) ui.m_TopBar->OnBuild();
    Selection::SetMovementConstraint(HeldConstraint());
}

void SandboxInput::ProcessLeftClick(Vector2 screenPos) {
    IsDoublePress = LastPress.DetectDoubleClick();
    // An item that is already selected comes first, so that it can be dragged even if another one
    // is found at the same place. Toggling is about the item found there, selected or not.
    const SandboxItem* item = IsToggling() ? nullptr : SandboxItems::GetSelectedUnderPos(screenPos);
    if (!item) item = SandboxItems::GetItemUnderPos(screenPos);
    if (item && item->IsLocked()) {
        Sandbox::m_AllowedToPanCamera = true;
        return;
    }
    Panel_SandboxMenu& menu = *GameUI::m_Instance->m_SandboxMenu;
    const bool isOverMenu = menu.m_PointerEvents->m_IsHovering;
    const bool picks = item && !engine::IsPointerOverInterface() && !IsEditingHandles();
    if (picks && !Selection::SelectionFollowsMouse()) {
        if (Selection::IsSelected(item)) {
            menu.MaybeActivateEditSubmenu();
        } else {
            ProcessSelectAction(screenPos);
            // The press has done the selecting. While toggling, a second ProcessSelectAction at
            // the release would act on the same item again.
            IgnoreNextSelection();
        }
    }
    // Asks again whether the item is selected, because ProcessSelectAction may have just changed
    // that. One press can thus select an item and start to drag it. While toggling, a press never
    // starts a drag.
    if (picks && Selection::IsSelected(item) && !IsToggling())
        Selection::StartMoving();
    else
        Sandbox::m_AllowedToPanCamera = !item || !isOverMenu;
    if (isOverMenu) IgnoreNextSelection();
}

void SandboxInput::ProcessRightClick(Vector2 screenPos) {
    if (Selection::SelectionFollowsMouse()) Selection::FinalizeMovement();
    if (!engine::IsPointerOverInterface() &&
        !GameUI::m_Instance->m_HydraulicsController->IsActiveAndEnabled() &&
        GameToolMode::GetMode() != GameToolModeType::ERASE)
        GroupSelect::Start(screenPos);
    // A press on a selected item keeps the selection for now; EndSelectionBox replaces it once a
    // box has been drawn.
    if (!IsToggling() && !Selection::IsSelected(SandboxItems::GetItemUnderPos(screenPos)))
        Selection::CancelSelection();
}

void SandboxInput::ProcessSelectAction(Vector2 screenPos) {
    SandboxItems::TrySelectItem(screenPos);
}

// The player is asked if several custom shapes are selected, or a single one by itself. One shape
// together with two vehicles is deleted without a question, as is a selection without shapes.
void SandboxInput::ProcessDelete() {
    if (EditingRampSpline()) return GameUI::m_Instance->m_SandboxEditRampSpline->ProcessDelete();
    if (Selection::IsEmpty()) return;
    const int numShapes = Selection::GetNumberOfType<CustomShape>();
    if (numShapes > 1)
        return PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_DELETE_SHAPES_CONFIRM"), ConfirmOnDelete);
    if (numShapes == 1 && !Selection::MultipleItemsSelected()) return OnDelete();
    Selection::Delete();
}

void SandboxInput::OnDelete() {
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_DELETE_SHAPE_CONFIRM"), ConfirmOnDelete);
}

// Passed on as a callback, so it deletes what is selected when it is called, not what was selected
// when the question was asked.
void SandboxInput::ConfirmOnDelete() {
    Selection::Delete();
}

void SandboxInput::AddDeltaContinuous(float delta, const AddDeltaDelegate& addDeltaDelegate) {
    if (IsRepeatDue(m_ContinuousHoldTime, m_NextTickTime)) addDeltaDelegate(delta);
}

void SandboxInput::UpdateContinuousHold() {
    // Both times go back to zero together, so the next press starts with the full delay.
    if (GameInput::GetMouseButtonUp(0)) m_ContinuousHoldTime = m_NextTickTime = 0.0f;
}
