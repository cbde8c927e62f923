#pragma once

#include <string>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/ui/Pointer.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"

namespace engine {
class Canvas;
class DropDown;
class Element;
class Label;
}  // namespace engine
class Panel_AchievementPopup;
class Panel_Achievements;
class Panel_BottomBar;
class Panel_Campaign;
class Panel_CampaignTutorial;
class Panel_Clipboard;
class Panel_Credits;
class Panel_CustomShapeReset;
class Panel_EventEditor;
class Panel_Gallery;
class Panel_HydraulicsController;
class Panel_KeloTwitchBridge;
class Panel_KeloTwitchMain;
class Panel_Leaderboards;
class Panel_LevelComplete;
class Panel_LevelFailed;
class Panel_LevelInfo;
class Panel_LevelInfoLite;
class Panel_LiveStress;
class Panel_LoadBridge;
class Panel_LoadSandboxLayout;
class Panel_MainMenuNew;
class Panel_Materials;
class Panel_MyRankings;
class Panel_PauseMenu;
class Panel_PointOfView;
class Panel_PopUpBinding;
class Panel_PopUpBindingConflict;
class Panel_PopUpInputField;
class Panel_PopUpMessage;
class Panel_PopUpTwoChoices;
class Panel_PopUpVideoSettingsConfirm;
class Panel_PopUpWarning;
class Panel_Recenter;
class Panel_ReplayTutorial;
class Panel_SandboxCreateObjects;
class Panel_SandboxCreateVehicles;
class Panel_SandboxEdit;
class Panel_SandboxEditAnchor;
class Panel_SandboxEditCheckpoint;
class Panel_SandboxEditCustomShape;
class Panel_SandboxEditCustomShapeTools;
class Panel_SandboxEditFlyingObject;
class Panel_SandboxEditHydraulicsPhase;
class Panel_SandboxEditPillar;
class Panel_SandboxEditPlatform;
class Panel_SandboxEditRamp;
class Panel_SandboxEditRampSpline;
class Panel_SandboxEditRock;
class Panel_SandboxEditSupportPillar;
class Panel_SandboxEditTerrain;
class Panel_SandboxEditVehicle;
class Panel_SandboxEditVehicleCheckpoints;
class Panel_SandboxEditVehiclePhysics;
class Panel_SandboxEditVehicleRestartPhase;
class Panel_SandboxEditVehicleStopTrigger;
class Panel_SandboxEditWater;
class Panel_SandboxEditZedAxisVehicle;
class Panel_SandboxMenu;
class Panel_SandboxResources;
class Panel_SandboxSettings;
class Panel_SaveBridge;
class Panel_SaveSandboxLayout;
class Panel_Selection;
class Panel_Settings;
class Panel_ShareReplay;
class Panel_ShareReplayStatus;
class Panel_Status;
class Panel_Tip;
class Panel_TopBar;
class Panel_TraceTool;
class Panel_WeeklyChallenges;
class Panel_Workshop;
class Panel_WorkshopItem;
class Panel_WorkshopSubmit;
class Panel_WorkshopUpdateItem;
class ToolTip;
class Vehicle;

// The root of the game's interface: holds every panel, and functions that many panels need. Panels reach each
// other through its fields.
class GameUI : public GameUIBase {
    FIELDS(GameUI)
    static constexpr float DOUBLE_CLICK_THRESHOLD_SECONDS = engine::DoubleClickSeconds;
    // In seconds: how long an arrow key has to be held until it scrolls a list, and the time between two
    // rows.
    static constexpr float AUTOSCROLL_START_DELAY = 0.4f;
    static constexpr float AUTOSCROLL_DELAY = 0.075f;

    static inline engine::Ref<GameUI> m_Instance;
    static inline bool m_DisableHud = false;
    // A held arrow key scrolls a list again only after this time.
    static inline float m_NextAutoScrollTime = 0.0f;

    engine::Ref<engine::Canvas> m_RectTransform;  // the canvas that holds the whole interface
    engine::Ref<engine::Element> m_SafeArea;
    // Darkens the screen behind a panel (DuckScreenForPanel).
    engine::Ref<engine::SceneObject> m_ScreenDuck;
    engine::Ref<engine::SceneObject> m_WaterRulerText;  // parent of the rulers that label the water's height
    engine::Ref<engine::Label> m_Version;
    engine::Ref<ToolTip> m_ToolTip;           // follows the pointer
    engine::Ref<ToolTip> m_BuildToolTip;      // what letting go would build, or why it can't
    engine::Ref<ToolTip> m_TraceLineToolTip;  // the length of the trace tool's arc

    // Building and running.
    engine::Ref<Panel_TopBar> m_TopBar;
    engine::Ref<Panel_BottomBar> m_BottomBar;
    engine::Ref<Panel_Materials> m_Materials;
    engine::Ref<Panel_Selection> m_Selection;
    engine::Ref<Panel_Clipboard> m_Clipboard;
    engine::Ref<Panel_TraceTool> m_TraceTool;
    engine::Ref<Panel_PointOfView> m_PointOfView;
    engine::Ref<Panel_LiveStress> m_LiveStress;
    engine::Ref<Panel_HydraulicsController> m_HydraulicsController;
    engine::Ref<Panel_Recenter> m_Recenter;
    engine::Ref<Panel_CampaignTutorial> m_CampaignTutorial;
    engine::Ref<Panel_Tip> m_Tip;
    engine::Ref<Panel_LevelInfo> m_LevelInfo;
    engine::Ref<Panel_LevelInfo> m_LevelInfoWorkshop;
    engine::Ref<Panel_LevelInfoLite> m_LevelInfoLite;
    engine::Ref<Panel_LevelComplete> m_LevelComplete;
    engine::Ref<Panel_LevelFailed> m_LevelFailed;
    engine::Ref<Panel_LoadBridge> m_LoadBridge;
    engine::Ref<Panel_SaveBridge> m_SaveBridge;

    // The editor.
    engine::Ref<Panel_SandboxMenu> m_SandboxMenu;
    engine::Ref<Panel_SandboxResources> m_SandboxResources;
    engine::Ref<Panel_SandboxSettings> m_SandboxSettings;
    engine::Ref<Panel_SandboxCreateObjects> m_SandboxCreateObjects;
    engine::Ref<Panel_SandboxCreateVehicles> m_SandboxCreateVehicles;
    engine::Ref<Panel_SandboxEdit> m_SandboxEdit;
    engine::Ref<Panel_SandboxEditAnchor> m_SandboxEditAnchor;
    engine::Ref<Panel_SandboxEditHydraulicsPhase> m_SandboxEditHydraulicsPhase;
    engine::Ref<Panel_SandboxEditCheckpoint> m_SandboxEditCheckpoint;
    engine::Ref<Panel_SandboxEditCustomShape> m_SandboxEditCustomShape;
    engine::Ref<Panel_SandboxEditCustomShapeTools> m_SandboxEditCustomShapeTools;
    engine::Ref<Panel_SandboxEditFlyingObject> m_SandboxEditFlyingObject;
    engine::Ref<Panel_SandboxEditPlatform> m_SandboxEditPlatform;
    engine::Ref<Panel_SandboxEditRamp> m_SandboxEditRamp;
    engine::Ref<Panel_SandboxEditRampSpline> m_SandboxEditRampSpline;
    engine::Ref<Panel_SandboxEditRock> m_SandboxEditRock;
    engine::Ref<Panel_SandboxEditPillar> m_SandboxEditPillar;
    engine::Ref<Panel_SandboxEditSupportPillar> m_SandboxEditSupportPillar;
    engine::Ref<Panel_SandboxEditTerrain> m_SandboxEditTerrain;
    engine::Ref<Panel_SandboxEditVehicle> m_SandboxEditVehicle;
    engine::Ref<Panel_SandboxEditVehicleCheckpoints> m_SandboxEditVehicleCheckpoints;
    engine::Ref<Panel_SandboxEditVehiclePhysics> m_SandboxEditVehiclePhysics;
    engine::Ref<Panel_SandboxEditVehicleRestartPhase> m_SandboxEditVehicleRestartPhase;
    engine::Ref<Panel_SandboxEditVehicleStopTrigger> m_SandboxEditVehicleStopTrigger;
    engine::Ref<Panel_SandboxEditWater> m_SandboxEditWater;
    engine::Ref<Panel_SandboxEditZedAxisVehicle> m_SandboxEditZedAxisVehicle;
    engine::Ref<Panel_EventEditor> m_EventEditor;
    engine::Ref<Panel_CustomShapeReset> m_CustomShapeReset;
    engine::Ref<Panel_LoadSandboxLayout> m_LoadSandboxLayout;
    engine::Ref<Panel_SaveSandboxLayout> m_SaveSandboxLayout;

    // Streaming.
    engine::Ref<Panel_KeloTwitchMain> m_KeloTwitchMain;
    engine::Ref<Panel_KeloTwitchBridge> m_KeloTwitchBridge;

    // Menus.
    engine::Ref<Panel_MainMenuNew> m_MainMenuNew;
    engine::Ref<Panel_Campaign> m_Campaign;
    engine::Ref<Panel_PauseMenu> m_PauseMenu;
    engine::Ref<Panel_Settings> m_Settings;
    engine::Ref<Panel_Credits> m_Credits;
    engine::Ref<Panel_Achievements> m_Achievements;
    engine::Ref<Panel_ReplayTutorial> m_ReplayTutorial;

    // Online.
    engine::Ref<Panel_WeeklyChallenges> m_WeeklyChallenges;
    engine::Ref<Panel_Workshop> m_Workshop;
    engine::Ref<Panel_WorkshopItem> m_WorkshopItemPanel;
    engine::Ref<Panel_WorkshopUpdateItem> m_WorkshopUpdateItemPanel;
    engine::Ref<Panel_WorkshopSubmit> m_WorkshopSubmit;
    engine::Ref<Panel_Gallery> m_Gallery;
    engine::Ref<Panel_Leaderboards> m_Leaderboards;
    engine::Ref<Panel_MyRankings> m_MyRankings;
    engine::Ref<Panel_ShareReplay> m_ShareReplay;
    engine::Ref<Panel_ShareReplayStatus> m_ShareReplayStatus;

    // In front of all other panels.
    engine::Ref<Panel_Status> m_Status;
    engine::Ref<Panel_PopUpBinding> m_PopUpBinding;
    engine::Ref<Panel_PopUpBindingConflict> m_PopUpBindingConflict;
    engine::Ref<Panel_PopUpVideoSettingsConfirm> m_PopUpVideoSettingsConfirm;
    engine::Ref<Panel_PopUpMessage> m_PopUpMessage;
    engine::Ref<Panel_PopUpTwoChoices> m_PopUpTwoChoices;
    engine::Ref<Panel_PopUpWarning> m_PopUpWarning;
    engine::Ref<Panel_PopUpInputField> m_PopUpInputField;
    engine::Ref<Panel_AchievementPopup> m_AchievementPopup;

    static void Init();  // call once, after the profile was read

    // The pointer, in GameUIPointer.cpp.
    static bool IsPointerOverGameObject();
    // Whether the pointer is over a widget that has a component of this type, as in
    // `PointerOver(Panel_TopBar::StaticType())`. PointerOver also looks at the widget's parents.
    static bool PointerOver(const engine::TypeInfo& type);
    static bool PointerOverStrict(const engine::TypeInfo& type);

    // Messages and tooltips, in GameUIMessages.cpp.
    static void ShowMessage(ScreenMessageLocation location, const std::string& message,
                            float durationSeconds);
    static void ClearMessages();
    static void ToolTipEnable(const std::string& text);  // next to the pointer
    static void ToolTipEnableTopCenter(const std::string& text);
    static void ForceToolTipToTopCenter(ToolTip& toolTip);
    static void ToolTipDisable();

    // Panels, in GameUIPanels.cpp, as are the HUD and the darkened screen.
    static void ClosePanelsWhenSwitchingModes();  // called by each new game state
    static void CloseAllWindows();  // also the windows that stay open when the game state changes
    static void CloseSaveLoadPanels();
    static void CloseSandboxDropdownPanels();
    static bool SaveLoadPanelIsActive();
    static bool SandboxDropdownPanelIsActive();
    static bool LevelEndPanelIsActive();
    static bool PopupIsActive();
    static void ToggleLevelInfoPanel();
    static void EnableLevelInfoPanel();
    static void OnLayoutLoaded();
    void CancelDropdownSelection(engine::DropDown* dropdown);
    // Selects the option with this text, if there is one.
    void SetDropdownSelection(engine::DropDown& dropdown, const std::string& text);

    // The HUD is made of the bars around the level. The player can hide it.
    static void ToggleHud();
    static bool HudIsActive();
    static void DisableHud();
    static void EnableHud();

    // Darken the screen behind a panel. The screen gets bright again when each call of DuckScreenForPanel was
    // followed by one of UnDuckScreenForPanel.
    static void DuckScreenForPanel();
    static void UnDuckScreenForPanel();

    // Texts.
    // Shows the text in gameFontText, or in systemFontText when the game's font lacks one of the characters.
    // Without a systemFontText, gameFontText shows every text.
    static void SetAndEnableText(engine::Label& gameFontText, engine::Label* systemFontText,
                                 const std::string& rawText);
    // Labels with a text key follow a change of the language by themselves. RefreshTexts updates those
    // that panels compose in code; it is also needed after a key was changed, because texts can name keys.
    static void RefreshTexts();  // only of active panels
    static void OnLanguageChanged();
    static void CopyToClipboard(const std::string& text);

    void Created() override;
    void Update() override;

  private:
    void StartManual();
    void CreateGrid();
    void UpdateToolTip();
    bool MaybeShowNameToolTip() const;
    static Vehicle* MaybeShowVehicleToolTip();

    static inline int m_NumDucksActive = 0;
    static inline bool m_DisableTooltip = false;  // true: UpdateToolTip hides the tooltip in the next frame

    bool m_IsStarted = false;  // set by Init; Update does nothing before
};
