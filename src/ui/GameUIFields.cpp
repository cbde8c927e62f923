#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/achievements/Panel_AchievementPopup.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/campaign/Panel_ReplayTutorial.h"
#include "ui/menus/main/Panel_Credits.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/gallery/Panel_ShareReplayStatus.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_MyRankings.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/Panel_PopUpWarning.h"
#include "ui/popups/Panel_Status.h"
#include "ui/sandbox/Panel_SandboxEdit.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"
#include "ui/sandbox/edit/Panel_SandboxEditAnchor.h"
#include "ui/sandbox/edit/Panel_SandboxEditCheckpoint.h"
#include "ui/sandbox/edit/Panel_SandboxEditFlyingObject.h"
#include "ui/sandbox/edit/Panel_SandboxEditHydraulicsPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditPlatform.h"
#include "ui/sandbox/edit/Panel_SandboxEditRock.h"
#include "ui/sandbox/edit/Panel_SandboxEditSupportPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditTerrain.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleRestartPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleStopTrigger.h"
#include "ui/sandbox/edit/Panel_SandboxEditWater.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/settings/Panel_PopUpBinding.h"
#include "ui/settings/Panel_PopUpBindingConflict.h"
#include "ui/settings/Panel_PopUpVideoSettingsConfirm.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"

// The list of GameUI's fields. It has a file of its own because it needs the headers of all panels.

FIELDS_OF_DERIVED(GameUI, GameUIBase, m_TopBar, m_BottomBar, m_Materials, m_TraceTool, m_Selection,
                  m_Clipboard, m_PointOfView, m_LiveStress, m_HydraulicsController, m_LevelComplete,
                  m_LevelFailed, m_SafeArea, m_ScreenDuck, m_WaterRulerText, m_Version, m_ToolTip,
                  m_BuildToolTip, m_TraceLineToolTip, m_Recenter, m_CampaignTutorial, m_Tip, m_LevelInfo,
                  m_LevelInfoWorkshop, m_LevelInfoLite, m_LoadBridge, m_SaveBridge, m_SandboxMenu,
                  m_SandboxResources, m_SandboxSettings, m_SandboxCreateObjects, m_SandboxCreateVehicles,
                  m_SandboxEdit, m_SandboxEditAnchor, m_SandboxEditHydraulicsPhase, m_SandboxEditCheckpoint,
                  m_SandboxEditCustomShape, m_SandboxEditCustomShapeTools, m_SandboxEditFlyingObject,
                  m_SandboxEditPlatform, m_SandboxEditRamp, m_SandboxEditRampSpline, m_SandboxEditRock,
                  m_SandboxEditPillar, m_SandboxEditSupportPillar, m_SandboxEditTerrain, m_SandboxEditVehicle,
                  m_SandboxEditVehicleCheckpoints, m_SandboxEditVehiclePhysics,
                  m_SandboxEditVehicleRestartPhase, m_SandboxEditVehicleStopTrigger, m_SandboxEditWater,
                  m_SandboxEditZedAxisVehicle, m_EventEditor, m_CustomShapeReset, m_LoadSandboxLayout,
                  m_SaveSandboxLayout, m_KeloTwitchMain, m_KeloTwitchBridge, m_MainMenuNew, m_Campaign,
                  m_PauseMenu, m_Settings, m_Credits, m_Achievements, m_ReplayTutorial, m_WeeklyChallenges,
                  m_Workshop, m_WorkshopItemPanel, m_WorkshopUpdateItemPanel, m_WorkshopSubmit, m_Gallery,
                  m_Leaderboards, m_MyRankings, m_ShareReplay, m_ShareReplayStatus, m_Status, m_PopUpBinding,
                  m_PopUpBindingConflict, m_PopUpVideoSettingsConfirm, m_PopUpMessage, m_PopUpTwoChoices,
                  m_PopUpWarning, m_PopUpInputField, m_AchievementPopup)
