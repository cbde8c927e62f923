/*
 * Switches the picture from building to running. Build tools and highlights go away, sky, light
 * and water are set from the theme, the top bar gets its buttons for a run, and the camera goes to
 * its viewpoint. The camera methods depend on each other: InitCamera picks the view, StoreView
 * saves the present one and sets m_RestoreCamera so that a later InitCamera can return to it, and
 * FollowVehiclesAfterPass shifts the camera a little on each call, calling StoreView before its
 * first move. The two methods against depth flicker share StaggerInDepth, which changes the
 * meshes' transforms directly.
 */
#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Quality.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sky.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "level/Blueprint.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/objects/Pillars.h"
#include "level/objects/Rocks.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "online/rankings/LeaderboardValidate.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/sandbox/SandboxUI.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/CinemaCamera.h"
#include "view/GameUIBase.h"
#include "view/PointsOfView.h"
#include "view/ScreenMessage.h"

// The part of GameStateSim for the looks of a run: camera, buttons, light, water and terrain.

namespace {

// Overlapping meshes at the same depth flicker. So each mesh is moved by a few millimetres for every other
// one that it overlaps, alternately back and forth.
template <class Kind, class BoundsOf>
void StaggerInDepth(const std::vector<Kind*>& all, BoundsOf boundsOf) {
    for (const Kind* one : all) {
        engine::Transform& mesh = one->m_MeshRenderer->GetTransform();
        int count = 2;
        for (const Kind* other : all) {
            if (other == one || !boundsOf(*one).Intersects(other->m_MeshRenderer->WorldBounds()) ||
                !engine::Approximately(mesh.Position().z, other->m_MeshRenderer->GetTransform().Position().z))
                continue;
            // Integer division makes the steps grow in pairs: counts 2 and 3 give 0.001, counts 4
            // and 5 give 0.002. Even counts move towards positive z, odd ones towards negative z.
            const float step = static_cast<float>(count / 2) * 0.001f;
            mesh.SetPosition(mesh.Position() + engine::Vector3(0.0f, 0.0f, count % 2 == 0 ? step : -step));
            count++;
        }
    }
}

}  // namespace

void GameStateSim::HideBuildTools() {
    Bridge::CancelSelection();
    BridgeTrace::Hide();
    // The clipboard's content is dropped here, not just hidden, so a copied piece can't be pasted
    // after the run.
    ClipboardManager::ClearClipboard();
    CustomShapes::HideStaticPins();
    SetVisible(GameUIBase::m_Grid, false);
    ScreenMessage::ClearAll();
    GameUIBase::SetPointerMode(PointerMode::NORMAL);
    GameStateCommonInput::DisableMousePanIfButtonDown();
}

// Colours and highlights left over from editing are reset, so that they don't show during the run.
void GameStateSim::ShowFinishedBridge() {
    Bridge::HideAllUI();
    BridgeEdges::SetDefaultColors();
    BridgeEdges::UnHightlightAllEdges();
    BridgeJoints::MakeDefaultColor();
}

void GameStateSim::ShowScenery() {
    WorldBounds::Hide();
    Blueprint::DisableOutlines();
    SandboxItems::DisableFloatingText();
    SandboxItems::DisableOutlines();
    Cameras::DisableDesaturationPostFX();
    Theme::EnableSky();
    Theme::EnablePostProcessing();
    Theme::EnableSimModeLighting();
    // Only the profile's OFF setting turns shadows off; any other resolution leaves them on.
    engine::Quality::SetShadows(Profile::m_ShadowResolution != ShadowResolution::OFF);
    ZedAxisVehicles::Disable();
    ZedAxisVehicles::PositionAtStartingZ();
    // Theme::m_Instance is used directly, so a theme must be loaded before this method is called.
    ZedAxisVehicles::LinkToCuttingPlane(Theme::m_Instance->m_CuttingPlaneNorth,
                                        Theme::m_Instance->m_CuttingPlaneSouth);
}

// There are three cases. Autosave screenshots, leaderboard validation and the cinema camera get
// the left view at once, with a transition time of zero. A tutorial gets the centre view, whatever
// the profile says. Otherwise the camera goes to the stored custom view if there is one, or else
// to the view chosen in the profile.
void GameStateSim::InitCamera() {
    using enum PointOfViewType;
    const auto frame = [](PointOfViewType type) {
        // A viewpoint that doesn't exist is skipped.
        if (PointOfView* view = PointsOfView::GetPointOfView(type)) view->FrameObjects();
    };
    const bool atOnce =
        m_TakingScreenshotForAutoSave || LeaderboardValidate::IsRunning() || CinemaCamera::Activated();
    const PointOfViewType chosen = Profile::m_PointOfViewType;
    if (atOnce) {
        frame(SIM_LEFT);
        PointsOfView::RotateTo(SIM_LEFT, 0.0f);
    } else if (CampaignTutorial::IsRunning()) {
        PointsOfView::RotateTo(SIM_CENTER, GameSettings::TransitionTimeSeconds());
    } else {
        if (chosen == SIM_LEFT || chosen == SIM_RIGHT) frame(chosen);
        PointsOfView::RotateTo(m_RestoreCamera ? SIM_CUSTOM : chosen, GameSettings::TransitionTimeSeconds());
    }
    // When the view is set at once, there is neither a transition to wait for nor a fade from the
    // previous picture.
    m_CameraInTransition = !atOnce;
    if (!atOnce) engine::FadeFromLastFrame();
}

// The next run of this level begins with the view that the player has now.
void GameStateSim::StoreView() {
    // InitCamera reads this flag and then turns to SIM_CUSTOM, the slot that the next line fills.
    m_RestoreCamera = true;
    PointsOfView::StoreCurrentView(PointOfViewType::SIM_CUSTOM);
}

// A fast vehicle may need so much room to stop that it would leave the picture. The camera follows it to the
// side, unless the player has chosen to look at something else.
void GameStateSim::FollowVehiclesAfterPass() {
    constexpr float Margin = 1.0f, PerSecond = 4.0f;
    // The check of the player's view counts only until following begins. After that this method
    // has itself moved the camera off the chosen view, so the check would stop it after the first
    // step.
    if (CameraInterpolate::IsActive() ||
        (!m_CameraFollowsVehicles && !PointsOfView::IsShown(Profile::m_PointOfViewType)))
        return;
    const engine::Camera::View view = Cameras::MainCamera()->GetView();
    const engine::Vector3 right = view.axes[0];
    // How far the vehicles reach beyond the picture's edges.
    float beyondLeft = 0.0f, beyondRight = 0.0f;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        const engine::Box box = vehicle->ComputeBounds();
        const float middle = Dot(box.center - view.position, right);
        // The distance from the picture's centre at which a vehicle is still fully inside, with
        // the margin. With a half width of 10 and a vehicle extent of 2, room is 7: a vehicle at 8
        // gives beyondRight 1, one at -9 gives beyondLeft 2.
        const float room = view.half.x - box.extents.x - Margin;
        beyondLeft = std::max(beyondLeft, -middle - room);
        beyondRight = std::max(beyondRight, middle - room);
    }
    // Both are zero if everything fits. If vehicles stick out equally on both sides, a sideways
    // move would gain nothing either.
    if (beyondLeft == beyondRight) return;
    // The exchange makes this happen on the first step only, and before the camera moves.
    // Otherwise the next run would begin with the shifted view instead of the player's.
    if (!std::exchange(m_CameraFollowsVehicles, true)) StoreView();
    // JudgeRun counts the timer down from this delay, so the difference is the time since the
    // level was passed.
    const float secondsSincePass = LEVEL_PASSED_DIALOG_DELAY_SECONDS - m_DisplayLevelEndDialogTimer;
    // The speed rises evenly from 0 to 4 within the first half second; after a quarter of a second
    // it is 2.
    const float speed = PerSecond * std::min(2.0f * secondsSincePass, 1.0f);  // it sets off gently
    // Each frame closes a share of the gap, so the camera slows down as it gets near. At full
    // speed and a frame of 0.02 seconds the share is 0.08: with 3 beyond the right edge and 1
    // beyond the left, it moves 0.16 to the right. The limit of 1 keeps a long frame from
    // overshooting.
    const float distance = (beyondRight - beyondLeft) * std::min(speed * engine::Time::FrameTime(), 1.0f);
    Cameras::MainTransform().SetPosition(view.position + right * distance);
    PointsOfView::UpdatePivotBasedOnCamera();
}

void GameStateSim::EnableUI() {
    GameUI& ui = *GameUI::m_Instance;
    Panel_TopBar& bar = *ui.m_TopBar;
    // With the HUD disabled the whole bar is inactive, but its buttons are still set up below.
    bar.Object().SetActive(!GameUI::m_DisableHud);
    ui.m_LiveStress->Object().SetActive(!GameUI::m_DisableHud);
    ui.m_LiveStress->Update();  // so that the first picture doesn't show the last run's stress
    ui.m_BottomBar->Object().SetActive(false);

    bar.m_SpeedContainer->SetActive(true);
    // The parent must be active too, or the pause button stays invisible even when it is shown
    // itself.
    bar.m_PauseSimButton->Object().Parent()->SetActive(true);
    bar.m_CostAndBudget->SetActive(true);
    bar.m_LevelNavButtons->SetActive(GameManager::GetGameMode() == GameMode::CAMPAIGN);
    SetButtonsShown(true, {bar.m_ExitSimButton, bar.m_PauseSimButton, bar.m_RightView, bar.m_LeftView,
                           bar.m_CenterView, bar.m_InfoButton});
    SetButtonsShown(!Profile::m_AutoTriangulateEnabled, {bar.m_AutoTriangulateButton});
    SetButtonsShown(Profile::m_AutoTriangulateEnabled, {bar.m_AutoTriangulateSelectedButton});
    // The replay button is hidden further down but made interactable here, so it responds once
    // something shows it.
    SetButtonsInteractable(
        true, {bar.m_StressButton, bar.m_StressSelectedButton, bar.m_PointOfViewButton, bar.m_ReplayButton});
    SetButtonsInteractable(
        false, {bar.m_AutoTriangulateButton, bar.m_AutoTriangulateSelectedButton, bar.m_EdgeBisectButton,
                bar.m_EdgeBisectSelectedButton, bar.m_GridButton, bar.m_GridSelectedButton, bar.m_EditButton,
                bar.m_BuildButton, bar.m_WorkshopButton});
    // A run starts unpaused, so the pause button is shown above and its counterpart hidden here.
    SetButtonsShown(false, {bar.m_EdgeBisectButton, bar.m_EdgeBisectSelectedButton, bar.m_SimButton,
                            bar.m_UnPauseSimButton, bar.m_ReplayButton, bar.m_TipsButton, bar.m_TrashButton,
                            bar.m_UndoButton, bar.m_RedoButton, bar.m_EditButton, bar.m_BuildButton,
                            bar.m_WorkshopButton});
    // Switching off the parent also hides whatever else is grouped under it.
    for (const engine::Button* button : {bar.m_GridButton, bar.m_AutoTriangulateButton, bar.m_AutoDrawButton})
        button->Object().Parent()->SetActive(false);
    for (engine::SceneObject* group :
         {bar.m_SandboxButtons, bar.m_SandboxSelectionModeButtons, bar.m_OverbudgetPanel})
        group->SetActive(false);
    SandboxUI::DeActivateAllPanels();
}

void GameStateSim::SetCameraCullingMasks() {
    // Each bit stands for a layer; the complement keeps all of them except the foreground and the
    // bridge preview.
    const uint32_t valley = ~(Utils::FOREGROUND_LAYER_MASK | Utils::BRIDGE_PREVIEW_LAYER_MASK);
    Cameras::SetCullingMasks(valley, 0, Utils::FOREGROUND_LAYER_MASK);
    // The replay camera has this one mask, so the foreground doesn't appear in its picture.
    Cameras::ReplayCamera()->m_CullingMask.bits = valley;
}

void GameStateSim::SetWaterProperties() {
    WaterBlocks::SetColor(Theme::Stub().m_WaterColor);
    WaterBlocks::SetWaveHeight(1.0f);
}

void GameStateSim::SetAmbientLightingColor() {
    engine::Sky::SetAmbient(Theme::Stub().m_AmbientLightColor);
}

void GameStateSim::MaybeHideTerrain() {
    // The flag is passed on instead of tested, so that terrain, water, rocks and pillars get the
    // same state whether it is set or not.
    TerrainIslands::Hide(TerrainIslands::m_Hide);
    WaterBlocks::Hide(TerrainIslands::m_Hide);
    Rocks::Hide(TerrainIslands::m_Hide);
    Pillars::Hide(TerrainIslands::m_Hide);
}

void GameStateSim::MaybeEnableGreenScreen() {
    // The off case is called explicitly, so that a green screen from earlier doesn't stay on.
    if (Theme::m_GreenScreen)
        Theme::GreenScreenOn();
    else
        Theme::GreenScreenOff();
}

void GameStateSim::AdjustTerrainIslandsToPreventZFighting() {
    StaggerInDepth(TerrainIslands::m_Terrains,
                   [](const TerrainIsland& terrain) { return terrain.m_MeshRenderer->WorldBounds(); });
}

void GameStateSim::AdjustCustomShapesToPreventZFighting() {
    // A shape's own box comes from its collider, while StaggerInDepth takes the box of the other
    // shape from its mesh.
    StaggerInDepth(CustomShapes::m_Shapes,
                   [](const CustomShape& shape) { return shape.m_PolygonCollider2D->WorldBounds(); });
}
