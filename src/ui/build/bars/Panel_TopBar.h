#pragma once

#include <optional>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "foundation/ScopedState.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine
class PointerEvents;
class ScreenMessage;

// The bar at the top of the screen: starts and stops a run, shows the bridge's cost and the budget, and holds
// the switches for building and for the editor. Each game state decides which of its controls are visible.
class Panel_TopBar : public engine::Component {
    FIELDS(Panel_TopBar)
    static inline LevelScoped<bool> m_SandboxSelectionModeActive{false};

    engine::Ref<engine::SceneObject> m_SpeedContainer;
    engine::Ref<engine::Button> m_SimButton, m_ExitSimButton, m_PauseSimButton, m_UnPauseSimButton;
    engine::Ref<engine::Button> m_SlowerButton, m_FasterButton;
    engine::Ref<engine::Label> m_SimSpeedLabel;
    engine::Ref<engine::Button> m_TrashButton, m_UndoButton, m_RedoButton;
    engine::Ref<engine::Image> m_CheatImage;
    engine::Ref<engine::SceneObject> m_LevelNavButtons;
    engine::Ref<engine::Button> m_NextLevel, m_PrevLevel;
    // Each switch has two buttons, of which one is visible: the plain one while the feature is off, the
    // selected one while it is on.
    engine::Ref<engine::Button> m_GridButton, m_GridSelectedButton;
    engine::Ref<engine::Button> m_StressButton, m_StressSelectedButton;
    engine::Ref<engine::Button> m_AutoTriangulateButton, m_AutoTriangulateSelectedButton;
    engine::Ref<engine::Button> m_EdgeBisectButton, m_EdgeBisectSelectedButton;
    engine::Ref<engine::Button> m_AutoDrawButton, m_AutoDrawSelectedButton;
    engine::Ref<engine::Button> m_PointOfViewButton, m_ReplayButton;
    engine::Ref<PointerEvents> m_PointOfViewButtonPointerEvents;
    engine::Ref<engine::Button> m_RightView, m_LeftView, m_CenterView;
    engine::Ref<engine::Button> m_MainMenuButton, m_EditButton, m_BuildButton, m_WorkshopButton;
    engine::Ref<engine::Button> m_InfoButton, m_TipsButton;
    engine::Ref<engine::SceneObject> m_ManualRedDot;
    engine::Ref<engine::SceneObject> m_CostAndBudget, m_OverbudgetPanel;
    engine::Ref<engine::Image> m_OverbudgetBackground, m_OverbudgetForeground;
    engine::Ref<PointerEvents> m_OverbudgetPointerEvents, m_CheatPointerEvents;
    engine::Ref<engine::Label> m_OverbudgetText, m_CostText, m_BudgetText;
    engine::Ref<engine::SceneObject> m_SandboxButtons;
    engine::Ref<engine::Button> m_SandboxSettingsButton, m_SandboxCreateObjectsButton,
        m_SandboxCreateVehiclesButton, m_SandboxResourcesButton, m_SandboxWorkshopButton;
    engine::Ref<engine::Image> m_SandboxSettingsImage, m_SandboxCreateObjectsImage,
        m_SandboxCreateVehiclesImage, m_SandboxResourcesImage, m_SandboxWorkshopImage;
    engine::Ref<engine::SceneObject> m_SandboxSelectionModeButtons;
    engine::Ref<engine::Button> m_SandboxSelectionModeButton, m_SandboxSelectionModeSelectedButton;
    engine::Ref<ScreenMessage> m_MessageTopLeft, m_MessageTopCenter;
    bool m_PausedSim = false;

    void Created() override;

    void UpdateManual();  // call in every frame, also while the bar is hidden
    void UpdateBridgeCost();
    void UpdateLevelNavButtons() {}  // does nothing: in this edition, players choose levels in the menus
    void UpdatePointOfViewPanel();   // opens the panel while the pointer hovers over its button
    void ForceBudgetTextToUpdate();
    void SetSimSpeedLabel(float timeScale);
    void DisableAllMobileToolTips();
    static void SetButtonActive(engine::Button& button, bool isActive);

    // Starting, pausing and ending a run, in Panel_TopBarRun.cpp.
    void OnSim();
    void OnClickExitSim();  // OnExitSim for the player's own click, which also ends autoplay
    void OnExitSim();       // returns to the state that started the run
    void OnPauseSim();
    void OnUnPauseSim();
    void TogglePauseSim();
    void OnFaster();
    void OnSlower();
    void UpdateMuteStateOfSimulationSFX();
    void OnViewReplay();

    // The switches, in Panel_TopBarSwitches.cpp. ShowSwitches shows them as they are set in the profile,
    // except that for edge bisection, which GameStateBuild shows.
    void ShowSwitches();
    // A handler has the name of the button that was pressed: OnGrid switches the grid on, OnGridSelected
    // switches it off. The Silent ones play no sound.
    void OnGrid();
    void OnGridSilent();
    void OnGridSelected();
    void OnGridSelectedSilent();
    void OnStress();
    void OnStressSilent();
    void OnStressSelected();
    void OnStressSelectedSilent();
    void OnAutoTriangulate();
    void OnAutoTriangulateSilent();
    void OnAutoTriangulateSelected();
    void OnAutoTriangulateSelectedSilent();
    void OnEdgeBisect();
    void OnEdgeBisectSilent();
    void OnEdgeBisectSelected();
    void OnEdgeBisectSelectedSilent();
    void OnAutoDraw();
    void OnAutoDrawSilent();
    void OnAutoDrawSelected();
    void OnAutoDrawSelectedSilent();

    // Undo, clearing and selecting, in Panel_TopBarEditing.cpp, as are the editor's drop-downs.
    void OnClear();
    void UseTrashButtonForNewLevel(bool isNewLevel);
    void DoClear();  // OnClear without its question
    void StartNewSandboxLayout();
    void OnUndo();
    void OnRedo();
    void OnSelectionMode();
    static bool IsInSandboxSelectionMode() { return m_SandboxSelectionModeActive; }
    static void ForceDisableSandboxSelectionMode() { m_SandboxSelectionModeActive = false; }

    // Ways to other states, levels, views and windows, in Panel_TopBarNavigation.cpp.
    void OnEdit();
    void OnBuild();
    void OnWorkshop();
    void OnLevelInfo();
    void OnTips();
    void OnMenu();
    void OnPointOfView();
    void OnRightView();
    void OnLeftView();
    void OnCenterView();
    // OnNextLevel asks players who haven't completed the current level. TryMoveToNextLevel and
    // TryMoveToPrevLevel ask only if viewers' bridges would be lost.
    void OnNextLevel();
    void TryMoveToNextLevel();
    void MoveToNextLevel();
    void OnPrevLevel();
    void TryMoveToPrevLevel();
    void MoveToPrevLevel();
    void OnLoad();
    void OnSaveAs();
    void OnQuickSave();

    // At most one of the editor's five drop-downs is open.
    void OnSandboxSettings();
    void OnSandboxCreateObjects();
    void OnSandboxCreateVehicles();
    void OnSandboxResources();
    void OnSandboxWorkshop();

  private:
    void ConnectButtons();
    void UpdateTooltips();
    void UpdateReplayButton();
    void UpdateTipsButton();
    void UpdateBuildUndoRedoButtons();
    void UpdateSandboxUndoRedoButtons();
    void EnableUndoRedoButtons(bool canUndo, bool canRedo) const;
    void UpdateHighlightedIcons();
    void SetBudgetText(int budget);
    void SetOverbudgetText(int percent);
    void SetPaused(bool paused);
    void StepSpeed(int step, bool appliesNow, const char* sound);
    void ToggleSandboxDropdown(const engine::Component& panel);

    std::optional<float> m_PointOfViewPanelDismissTimer;
    // What the labels show now. Their texts are only set when the values change.
    std::optional<engine::Color> m_NormalSpeedColor;
    std::optional<int> m_LastSetBudgetForBudgetText;
    std::optional<int> m_LastSetPercentForOverbudgetText;
    std::optional<int> m_LastSetCostForBridgeCostText;
};
