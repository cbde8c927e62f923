#include "progress/CampaignTutorial.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/content/Content.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "progress/ProfileProxy.h"
#include "progress/tutorial/TutorialButtons.h"
#include "progress/tutorial/TutorialHints.h"
#include "progress/tutorial/TutorialScripts.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "view/CameraInterpolate.h"
#include "view/GameUIBase.h"
#include "view/PointsOfView.h"

namespace {

engine::Ref<TutorialHints> g_Hints;

// CampaignWorlds doesn't list the tutorials, so their levels are made here. They are static because Campaign
// keeps a pointer to the level being played.
const CampaignLevel& LevelOf(TutorialType type) {
    const auto make = [](const char* filename) {
        CampaignLevel level;
        level.m_Id = CampaignTutorial::m_LevelId;
        level.m_Filename = filename;
        level.m_DisplayNameLocID = "LEVEL_TUTORIAL";
        return level;
    };
    static const CampaignLevel basic = make("TutorialNew.layout"),
                               hydraulics = make("TutorialHydraulics.layout");
    return type == TutorialType::Basic ? basic : hydraulics;
}

void SetSwitches(const TutorialHints::Switches& switches) {
    Profile::m_GridEnabled = switches.grid;
    Profile::m_StressViewEnabled = switches.stress;
    Profile::m_AutoTriangulateEnabled = switches.autoTriangulate;
    Profile::m_AutoDrawEnabled = switches.autoDraw;
    GameUI::m_Instance->m_TopBar->ShowSwitches();
    // Entering the build state shows or hides the grid, to which joints snap. A tutorial that interrupts
    // another level doesn't enter that state again, so the grid is set here.
    if (GameStateManager::GetState() == GameState::BUILD) GameUIBase::m_Grid->SetActive(switches.grid);
}

}  // namespace

void CampaignTutorial::Load(TutorialType type) {
    const GameState state = GameStateManager::GetState();
    // Saves the bridge of the level that the tutorial interrupts.
    if (state == GameState::BUILD) GameManager::AutoSave();
    if (!Campaign::LoadLevel(&LevelOf(type))) return;
    m_TutorialType = type;
    if (type == TutorialType::Hydraulics) {
        Profile::m_SeenHydraulicsTutorial = true;
        Profile::Save();
    }
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);

    const GameUI& ui = *GameUI::m_Instance;
    SetShown(*ui.m_CampaignTutorial, true);
    g_Hints = engine::MakeFromTemplate("templates/tutorial/hints")->Get<TutorialHints>();
    g_Hints->m_AllButtons = TutorialButtons::CreateAllButtonsList();
    g_Hints->m_SwitchesAtStart = {Profile::m_GridEnabled, Profile::m_StressViewEnabled,
                                  Profile::m_AutoTriangulateEnabled, Profile::m_AutoDrawEnabled};
    SetSwitches({.grid = true, .stress = false, .autoTriangulate = false, .autoDraw = false});
    ui.m_Materials->SetRoadButtonFocus(*ui.m_Materials->m_RoadButton);
    // The first stage asks the player to choose road.
    ui.m_Materials->SelectMaterial(BridgeMaterialType::STEEL);
    LoadNextStage();

    InitPointsOfView();
    Bridge::InitSimulationSpeed();
}

// Sets the cameras for building and for the run. While the player builds, a text covers the lower third of
// the screen, so the bridge stands in the middle of the rest.
void CampaignTutorial::InitPointsOfView() {
    const bool isBasic = m_TutorialType == TutorialType::Basic;
    PointOfView& build = *PointsOfView::GetPointOfView(PointOfViewType::BUILD);
    const float buildCenterY = isBasic ? 6.0f : 7.3f;
    // Room for a piston's slider that is pulled out.
    if (!isBasic) build.m_OrthographicsSize = std::max(build.m_OrthographicsSize, 7.8f);
    build.m_Pos.y = build.m_Pivot.y = buildCenterY - 0.3f * build.m_OrthographicsSize;
    PointsOfView::SnapTo(PointOfViewType::BUILD);
    // A drawbridge reaches higher when it is open.
    const engine::Vector3 offset(0.0f, isBasic ? 0.0f : 7.5f - build.m_Pos.y);
    PointsOfView::Set(PointOfViewType::SIM_CENTER, build.m_Pivot + offset, build.m_Pos + offset, build.m_Rot,
                      build.m_OrthographicsSize);
}

void CampaignTutorial::RestoreSettings() {
    SetSwitches(g_Hints->m_SwitchesAtStart);
    // A close-up (ZoomIn in TutorialScripts.cpp) may have left the run in slow motion.
    Bridge::InitSimulationSpeed();
}

void CampaignTutorial::StorePlayerSwitches(ProfileProxy& settings) {
    if (!g_Hints) return;
    const TutorialHints::Switches& own = g_Hints->m_SwitchesAtStart;
    settings.m_GridEnabled = own.grid;
    settings.m_StressViewEnabled = own.stress;
    settings.m_AutoTriangulateEnabled = own.autoTriangulate;
    settings.m_AutoDrawEnabled = own.autoDraw;
}

const TutorialStage& CampaignTutorial::Stage() {
    static const TutorialStage none;
    const auto stages = TutorialScripts::Stages(m_TutorialType);
    return g_Hints && m_CurrentStage >= 0 && m_CurrentStage < std::ssize(stages) ? stages[m_CurrentStage]
                                                                                 : none;
}

TutorialHints* CampaignTutorial::Hints() {
    return g_Hints;
}

void CampaignTutorial::LoadNextStage() {
    if (!g_Hints) return;
    const int number = ++m_CurrentStage;
    const TutorialStage& stage = Stage();
    g_Hints->HideHints();
    for (const engine::Vector2 joint : stage.ghostJoints) g_Hints->AddJoint(joint);
    for (const auto& [start, end] : stage.ghostEdges) g_Hints->AddEdge(start, end);
    if (stage.enter) stage.enter();
    if (m_CurrentStage != number) return;  // enter() has already loaded a later stage

    g_Hints->m_CancelPlacementOnLateUpdate = true;
    Panel_CampaignTutorial& panel = *GameUI::m_Instance->m_CampaignTutorial;
    m_TutorialType == TutorialType::Basic ? panel.UpdateBasicActiveStageUI(number)
                                          : panel.UpdateHydraulicsActiveStageUI(number);
}

void CampaignTutorial::UpdateManual() {
    SetShown(*GameUI::m_Instance->m_CampaignTutorial, IsRunning() && g_Hints);
    if (!g_Hints) return;
    const bool isFirstFrame = g_Hints->m_FrameOfLoad == engine::Time::FrameCount();
    const auto objective = Stage().objective;
    if (!isFirstFrame && !GameManager::IsPaused() && objective && objective()) LoadNextStage();
    const engine::Button *first = TutorialButtons::Find(Stage().button),
                         *second = TutorialButtons::Find(Stage().altButton);
    for (engine::Button* button : g_Hints->m_AllButtons)
        button->m_IsInteractable = button == first || button == second;
    g_Hints->UpdateManual();
}

void CampaignTutorial::LateUpdateManual() {
    if (!g_Hints) return;
    const bool mayDraw = Stage().material || !BridgeJointPlacement::m_SelectedJoint;
    if (std::exchange(g_Hints->m_CancelPlacementOnLateUpdate, false) || !mayDraw)
        BridgeJointPlacement::CancelSelection();
}

void CampaignTutorial::CreatedNewEdge(const BridgeJoint* jointA, const BridgeJoint* jointB,
                                      BridgeMaterialType) {
    if (!g_Hints || !jointA || !jointB || !Stage().material) return;
    g_Hints->RemoveGhostEdge(jointA->Position().XY(), jointB->Position().XY());
    for (const BridgeJoint* joint : {jointA, jointB}) g_Hints->RemoveGhostJoint(joint->Position().XY());
    if (!g_Hints->HasGhosts()) LoadNextStage();
}

// Stages 4 and 7 of the basic tutorial wait for the run to fail, and the stage after each for the player to
// close the failure window. If the player leaves the run early, skip both.
void CampaignTutorial::DidExitSim() {
    if (CameraInterpolate::IsActive() || !IsRunning() || m_TutorialType != TutorialType::Basic) return;
    if (m_CurrentStage != 4 && m_CurrentStage != 7) return;
    LoadNextStage();
    LoadNextStage();
}

void CampaignTutorial::OnDisable() {
    if (!g_Hints) return;
    for (engine::Button* button : g_Hints->m_AllButtons) button->m_IsInteractable = true;
    RestoreSettings();
    g_Hints->Object().DestroyNow();
}

void CampaignTutorial::PauseTweens() {
    if (g_Hints) g_Hints->m_IsPaused = true;
}

void CampaignTutorial::ResumeTweens() {
    if (g_Hints) g_Hints->m_IsPaused = false;
}
