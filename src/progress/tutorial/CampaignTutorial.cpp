#include "progress/CampaignTutorial.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/content/Content.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameState.h"
#include "game/GameManager.h"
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
#include "view/GameLook.h"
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

}  // namespace

void CampaignTutorial::Load(TutorialType type) {
    const GameState state = CurrentState::GetState();
    // Saves the bridge of the level that the tutorial interrupts.
    if (state == GameState::BUILD) GameManager::AutoSave();
    if (!Campaign::LoadLevel(&LevelOf(type))) return;
    m_TutorialType = type;
    m_FrameOfLoad = engine::Time::FrameCount();
    if (type == TutorialType::Hydraulics) {
        Profile::m_SeenHydraulicsTutorial = true;
        Profile::Save();
    }
    CurrentMode::SetGameMode(GameMode::CAMPAIGN);
    CurrentState::SwitchToState(GameState::BUILD);

    const GameUI& ui = *GameUI::m_Instance;
    SetShown(*ui.m_CampaignTutorial, true);
    g_Hints = engine::MakeFromTemplate("templates/tutorial/hints")->Get<TutorialHints>();
    ui.m_Materials->SetRoadButtonFocus(*ui.m_Materials->m_RoadButton);
    // The first stage asks the player to choose road.
    ui.m_Materials->SelectMaterial(BridgeMaterialType::STEEL);
    LoadNextStage();

    FrameViews();
    Bridge::InitSimulationSpeed();
    if (!m_SwitchesAtStart)
        m_SwitchesAtStart = {Profile::m_GridEnabled, Profile::m_StressViewEnabled,
                             Profile::m_AutoTriangulateEnabled, Profile::m_AutoDrawEnabled};
    SetSwitches({.grid = true, .stress = false, .autoTriangulate = false, .autoDraw = false});
}

// Sets the cameras for building and for the run. While the player builds, words cover the lower third of the
// picture, so what they speak of stands in the middle of the rest.
void CampaignTutorial::FrameViews() {
    const bool isBasic = m_TutorialType == TutorialType::Basic;
    PointOfView& build = *PointsOfView::GetPointOfView(PointOfViewType::BUILD);
    const float middleOfWork = isBasic ? 6.0f : 7.3f;
    // Room for a piston's slider that is pulled out.
    if (!isBasic) build.m_OrthographicsSize = std::max(build.m_OrthographicsSize, 7.8f);
    build.m_Pos.y = build.m_Pivot.y = middleOfWork - 0.3f * build.m_OrthographicsSize;
    PointsOfView::SnapTo(PointOfViewType::BUILD);
    // A drawbridge reaches higher when it is open.
    const engine::Vector3 rise(0.0f, isBasic ? 0.0f : 7.5f - build.m_Pos.y);
    PointsOfView::Set(PointOfViewType::SIM_CENTER, build.m_Pivot + rise, build.m_Pos + rise, build.m_Rot,
                      build.m_OrthographicsSize);
}

void CampaignTutorial::SetSwitches(const Switches& switches) {
    Profile::m_GridEnabled = switches.grid;
    Profile::m_StressViewEnabled = switches.stress;
    Profile::m_AutoTriangulateEnabled = switches.autoTriangulate;
    Profile::m_AutoDrawEnabled = switches.autoDraw;
    GameUI::m_Instance->m_TopBar->ShowSwitches();
    // Entering the build state shows or hides the grid, to which joints snap. A tutorial that interrupts
    // another level doesn't enter that state again, so the grid is set here.
    if (CurrentState::GetState() == GameState::BUILD) GameLook::m_Grid->SetActive(switches.grid);
}

void CampaignTutorial::RestoreSettings() {
    if (!m_SwitchesAtStart) return;
    SetSwitches(*std::exchange(m_SwitchesAtStart, std::nullopt));
    // A close-up (ZoomIn in TutorialScripts.cpp) may have left the run in slow motion.
    Bridge::InitSimulationSpeed();
    Profile::Save();
}

void CampaignTutorial::StoreSwitchesOfPlayer(ProfileProxy& settings) {
    if (!m_SwitchesAtStart) return;
    settings.m_GridEnabled = m_SwitchesAtStart->grid;
    settings.m_StressViewEnabled = m_SwitchesAtStart->stress;
    settings.m_AutoTriangulateEnabled = m_SwitchesAtStart->autoTriangulate;
    settings.m_AutoDrawEnabled = m_SwitchesAtStart->autoDraw;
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

    TutorialButtons::EnableOnly(stage.button, stage.altButton);
    m_CancelPlacementOnLateUpdate = true;
    Panel_CampaignTutorial& panel = *GameUI::m_Instance->m_CampaignTutorial;
    m_TutorialType == TutorialType::Basic ? panel.UpdateBasicActiveStageUI(number)
                                          : panel.UpdateHydraulicsActiveStageUI(number);
}

void CampaignTutorial::UpdateManual() {
    // The press that started the tutorial must not count as an answer to its first stage.
    if (m_FrameOfLoad == engine::Time::FrameCount()) return;
    SetShown(*GameUI::m_Instance->m_CampaignTutorial, IsRunning() && g_Hints);
    if (!g_Hints) return;
    const TutorialStage& stage = Stage();
    TutorialButtons::EnableOnly(stage.button, stage.altButton);
    if (!GameManager::IsPaused() && stage.objective && stage.objective()) LoadNextStage();
    g_Hints->UpdateManual();
}

void CampaignTutorial::LateUpdateManual() {
    if (!IsRunning()) return;
    const bool mayDraw = Stage().material || !BridgeJointPlacement::m_SelectedJoint;
    if (std::exchange(m_CancelPlacementOnLateUpdate, false) || !mayDraw)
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
    TutorialButtons::EnableAll();
    if (g_Hints) g_Hints->Object().Destroy();
    g_Hints = nullptr;
}

void CampaignTutorial::PauseTweens() {
    if (g_Hints) g_Hints->m_IsPaused = true;
}

void CampaignTutorial::ResumeTweens() {
    if (g_Hints) g_Hints->m_IsPaused = false;
}
