/*
 * Handles the build and editor buttons that change or discard work. Undo and redo share one path,
 * UndoOrRedo, which first checks whether a step is allowed now, then hands it to the bridge's
 * history or the level's, and turns a false result into an error beep. The trash button clears the
 * bridge while building and starts a new level in the editor, in both cases through a popup that
 * runs the work as a callback. The editor's dropdowns are handled as one group, so that opening
 * one closes the rest, and the icons are derived from which panel is shown.
 */
#include "ui/build/bars/Panel_TopBar.h"

#include <algorithm>
#include <array>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/actuators/SliderDrag.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/Sandbox.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "online/workshop/WorkshopSubmit.h"
#include "records/bridge/BridgeMaterialType.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/SandboxUndoUI.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/CameraInterpolate.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_TopBar for undo, redo, clearing and selecting, and for the level editor's menus.

namespace {

// Anchor joints alone don't count. A placed trace line or a split joint does, even when there are
// no edges.
bool HasAnythingToClear() {
    return BridgeJoints::GetNumActiveNonAnchorJoints() > 0 || BridgeEdges::GetNumActiveEdges() > 0 ||
           BridgeTrace::IsTraceLinePlaced() || BridgeJoints::GetNumSplitJoints() > 0;
}

// Whether something is being dragged or filled in. Undo could remove it or its starting point, so undo has to
// wait.
bool IsUndoBlocked() {
    // The editor has no list of drags to check here, so a held left mouse button stands for all of
    // them.
    if (GameStateManager::GetState() == GameState::SANDBOX) return engine::Input::IsMouseHeld(0);
    return BridgeTrace::IsFilling() || BridgeJointMovement::m_SelectedJoint ||
           SliderDrag::m_SliderFollowingMouse;
}

// The selected joint alone isn't enough. Once the button is released, undo takes a normal step,
// and UndoOrRedoBridge drops the selection itself.
bool IsDrawing() {
    return BridgeJointPlacement::m_SelectedJoint && GameInput::IsDown(BindingType::DRAW_BUILD_PAN);
}

// While the player draws, undo only cancels that. The pointer is still held down, and must not start to pan
// the view.
void CancelDrawing() {
    GameStateCommonInput::DisableMousePanIfButtonDown();
    Bridge::CancelSelection();
}

// This function and UndoOrRedoLevel return false if there is nothing to undo or redo.
bool UndoOrRedoBridge(bool isUndo) {
    // Checked before the selection is cancelled, so that a press with an empty history leaves the
    // player's selection as it was.
    if (!(isUndo ? BridgeUndo::CanUndo() : BridgeRedo::CanRedo())) return false;
    Bridge::CancelSelection();
    // The step itself can still fail after the check above. The selection is gone by then, and the
    // caller beeps.
    if (!(isUndo ? BridgeUndo::Undo() : BridgeRedo::Redo())) return false;
    // Joints with which the copy would merge may have been removed or restored.
    if (ClipboardManager::ReadyToPaste()) ClipboardManager::AlignClipboardAnchors();
    // Reached only after a step that succeeded, as the bridge is unchanged otherwise.
    Sandbox::OnBridgeChanged();
    // This asks for the game mode, not the state: a bridge built in the player's own level belongs
    // to that level, so undoing a step can change whether the level has unsaved changes.
    if (GameManager::GetGameMode() == GameMode::SANDBOX) Sandbox::RefreshUnsavedChanges();
    return true;
}

// Unlike the bridge's version, this reports success as soon as the history has a step to take.
// SandboxUndoUI::UndoOrRedo gives no result to check here.
bool UndoOrRedoLevel(bool isUndo) {
    if (!(isUndo ? SandboxUndo::CanUndo() : SandboxUndo::CanRedo())) return false;
    SandboxUndoUI::UndoOrRedo(isUndo);
    return true;
}

// One undo or redo: of the bridge while building, of the level in the editor.
void UndoOrRedo(bool isUndo) {
    // Ignored without a beep while the camera moves between views.
    if (CameraInterpolate::IsActive()) return;
    if (IsUndoBlocked()) return InterfaceAudio::PlayErrorBeep();
    const bool isBuilding = GameStateManager::GetState() == GameState::BUILD;
    // Only undo cancels a drawing. Redo while drawing goes on to the history: with nothing to redo
    // it beeps and the drawing continues, otherwise UndoOrRedoBridge cancels the selection before
    // the step.
    if (isUndo && IsDrawing())
        CancelDrawing();
    else if (!(isBuilding ? UndoOrRedoBridge(isUndo) : UndoOrRedoLevel(isUndo)))
        return InterfaceAudio::PlayErrorBeep();
    // Played for a cancelled drawing as well as for a real step. Every failure has returned before
    // this.
    InterfaceAudio::Play("ui_build_undo");
}

// In the order of the icons in UpdateHighlightedIcons.
std::array<const engine::Component*, 5> SandboxDropdowns() {
    const GameUI& ui = *GameUI::m_Instance;
    // Callers compare these pointers by address to find the panel they were given, so each entry
    // must be the panel object itself.
    return {ui.m_SandboxSettings, ui.m_SandboxCreateObjects, ui.m_SandboxCreateVehicles,
            ui.m_SandboxResources, ui.m_WorkshopSubmit};
}

// The reason, in words for the player, why the level can't be submitted to the workshop. Empty if it can.
std::optional<std::string> GetSubmitFailureReason() {
    // The first check that fails decides the message, so the player gets one reason at a time, and
    // the order here is the order in which problems are reported.
    if (!WorkshopSubmit::VehiclesInLevel()) return Localize::Get("WARN_WORKSHOP_MIN_VEHICLES");
    if (!WorkshopSubmit::BridgeInLevel()) return Localize::Get("WARN_WORKSHOP_MIN_BRIDGE");
    // The cost is rounded before it is compared, so that the check agrees with the amount shown.
    // With a budget of 10000, a cost of 10000.4 passes as 10000, while 10000.6 becomes 10001 and
    // is refused.
    if (const int cost = engine::RoundToInt(Budget::m_BridgeCost); cost > Budget::m_CashBudget)
        return Localize::Get("WARN_WORKSHOP_BUDGET_EXCEEDED", Utils::FormatCash(cost),
                             Utils::FormatCash(Budget::m_CashBudget));
    if (const BridgeMaterialType type = Budget::GetFirstNegativeMaterial();
        type != BridgeMaterialType::INVALID)
        return Localize::Get("WARN_WORKSHOP_MATERIALS_EXCEEDED", BridgeMaterials::GetLocalizedName(type));
    if (WorkshopSubmit::BridgeHasIllegalNodePlacement()) return Localize::Get("WARN_WORKSHOP_ILLEGAL_NODES");
    if (BridgeJoints::GetNumActiveAnchorJoints() == 0) return Localize::Get("UI_ONE_ANCHOR_REQUIRED");
    // Split joints are accepted only if the level has at least one hydraulics phase.
    if (BridgeJoints::GetNumSplitJoints() > 0 && HydraulicsPhases::m_Phases.empty())
        return Localize::Get("UI_ILLEGAL_SPLIT_NODES");
    return std::nullopt;
}

// Starts nothing itself: start is handed to the popup. Unsaved changes add a second line about the
// loss and use the popup meant for that.
void ConfirmNewSandboxLayout(const std::function<void()>& start) {
    const std::string question = Localize::Get("POPUP_NEW_SANDBOX_CONFIRM");
    if (!Sandbox::m_UnsavedChanges) return PopUpMessage::Display(question, start);
    PopUpMessage::AskBeforeLoss(question + "\n" + Localize::Get("POPUP_NEW_SANDBOX_LOSS"), start);
}

// A player who wants to try his own level first clears the bridge in it. If the level is saved, tell him that
// the saved file keeps that bridge.
std::string GetClearQuestion() {
    // All three conditions are needed. A named level with unsaved changes, for example, gets only
    // the plain question.
    const bool isSaved = GameManager::GetGameMode() == GameMode::SANDBOX &&
                         !Sandbox::GetCurrentLayoutName().empty() && !Sandbox::m_UnsavedChanges;
    return Localize::Get("POPUP_CLEAR_CONFIRM") +
           (isSaved ? "\n" + Localize::Get("UI_SAVED_LEVEL_KEEPS_BRIDGE") : "");
}

}  // namespace

// Does nothing, not even a sound, during a run or when one is about to begin. While building with
// nothing to clear, the sound plays but no question appears. The callbacks capture this, so the
// panel must still exist when one of them runs.
void Panel_TopBar::OnClear() {
    const GameState state = GameStateManager::GetState();
    if (state == GameState::SIM || GameStateManager::GetPendingState() == GameState::SIM) return;
    InterfaceAudio::Play("ui_clear");
    if (state == GameState::BUILD && HasAnythingToClear())
        PopUpMessage::AskBeforeLoss(GetClearQuestion(), [this] { DoClear(); });
    if (state == GameState::SANDBOX) ConfirmNewSandboxLayout([this] { StartNewSandboxLayout(); });
}

// Switches the trash button between its two meanings, to match what OnClear does in each state.
// The raw key is set in both cases; only the enum key and the picture differ.
void Panel_TopBar::UseTrashButtonForNewLevel(bool isNewLevel) {
    ToolTipText& text = *m_TrashButton->Object().Get<ToolTipText>();
    text.m_LocalizationKey =
        isNewLevel ? ToolTipLocalizationKey::TOOLTIP_MISSING : ToolTipLocalizationKey::TOOLTIP_TRASH;
    text.m_RawLocalizationKey = "UI_NEW_SANDBOX_LAYOUT";
    m_TrashButton->Object().FindBelow("Icon")->Get<engine::Image>()->m_Picture =
        engine::Picture::Load(isNewLevel ? "symbols/note-plus" : "symbols/delete");
}

// Runs after the player has agreed. OnBridgeChanged comes last, so that it sees the cleared bridge
// and the budgets as they are after MaybeRemoveForcedBudgets.
void Panel_TopBar::DoClear() {
    Bridge::Clear();
    SetShown(*GameUI::m_Instance->m_HydraulicsController, false);
    Budget::MaybeRemoveForcedBudgets();
    Sandbox::OnBridgeChanged();
}

void Panel_TopBar::StartNewSandboxLayout() {
    const auto theme = ThemeStubs::GetRandomStub();
    // Without a theme the current level and the open panels stay as they are.
    if (!theme) return;
    GameUI::CloseSandboxDropdownPanels();
    Sandbox::StartNewSandbox(theme->m_ThemeName);
}

void Panel_TopBar::OnUndo() {
    UndoOrRedo(true);
}

void Panel_TopBar::OnRedo() {
    UndoOrRedo(false);
}

// The flag is flipped first, so the sound and the check below use the new value. Turning the mode
// on drops the old selection; turning it off keeps what was selected.
void Panel_TopBar::OnSelectionMode() {
    m_SandboxSelectionModeActive = !m_SandboxSelectionModeActive;
    InterfaceAudio::PlayMenuBarToggle(m_SandboxSelectionModeActive);
    if (m_SandboxSelectionModeActive) SandboxSelectionSet::CancelSelection();
}

void Panel_TopBar::OnSandboxSettings() {
    ToggleSandboxDropdown(*GameUI::m_Instance->m_SandboxSettings);
}

void Panel_TopBar::OnSandboxCreateObjects() {
    ToggleSandboxDropdown(*GameUI::m_Instance->m_SandboxCreateObjects);
}

void Panel_TopBar::OnSandboxCreateVehicles() {
    ToggleSandboxDropdown(*GameUI::m_Instance->m_SandboxCreateVehicles);
}

void Panel_TopBar::OnSandboxResources() {
    ToggleSandboxDropdown(*GameUI::m_Instance->m_SandboxResources);
}

void Panel_TopBar::OnSandboxWorkshop() {
    // Happens before the checks, so the selection is lost even when the level is refused.
    SandboxSelectionSet::CancelSelection();
    if (const std::optional<std::string> reason = GetSubmitFailureReason())
        return PopUpWarning::Display(*reason);
    ToggleSandboxDropdown(*GameUI::m_Instance->m_WorkshopSubmit);
}

// The panel is toggled first and the others are hidden whether it opened or closed, so at most one
// dropdown of the group stays open. The event editor only has to make room if the panel ended up
// open.
void Panel_TopBar::ToggleSandboxDropdown(const engine::Component& panel) {
    ToggleWithSound(panel);
    for (const engine::Component* other : SandboxDropdowns())
        if (other != &panel) SetShown(*other, false);
    SetShown(*GameUI::m_Instance->m_LevelInfoLite, false);  // the small level info opens in the same place
    if (IsShown(panel)) GameUI::m_Instance->m_EventEditor->CollapseIfOverlapping(panel);
}

void Panel_TopBar::UpdateHighlightedIcons() {
    // Must keep the order of SandboxDropdowns, because the loop pairs icons and panels by index.
    engine::Image* const icons[] = {m_SandboxSettingsImage, m_SandboxCreateObjectsImage,
                                    m_SandboxCreateVehiclesImage, m_SandboxResourcesImage,
                                    m_SandboxWorkshopImage};
    const auto panels = SandboxDropdowns();
    const auto open =
        std::ranges::find_if(panels, [](const engine::Component* panel) { return IsShown(*panel); });
    for (size_t i = 0; i < panels.size(); i++) {
        // If no panel is shown, open is the end of the array and matches no index, so all icons go
        // back to normal. If the resources panel is open, only i = 3 matches, and that icon is
        // highlighted and drawn at 1.1 times its size.
        const bool isOpen = open == panels.begin() + i;
        const float scale = isOpen ? 1.1f : 1.0f;
        HighlightIcon(*icons[i], isOpen);
        icons[i]->GetTransform().SetLocalScale({scale, scale, 1.0f});
    }
}
