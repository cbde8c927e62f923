/*
 * Offers a button that brings the camera back after the level, the run or the bridge has been out
 * of view for a while. UpdateManual does the looking and collects the time in m_DisplayTimer;
 * OnRecenter, connected to the button in Created, resets that time and moves the camera.
 * UpdateManual must also be called while the panel's object is inactive, because it is what
 * switches the object on again.
 */
#include "ui/build/Panel_Recenter.h"

#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "level/objects/Platform.h"
#include "level/objects/Platforms.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlock.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

FIELDS_OF(Panel_Recenter, m_RecenterButton)

namespace {

void IncludeMeshes(engine::Box& bounds, const auto& objects) {
    for (const auto& object : objects)
        if (object && object->m_MeshRenderer) bounds.Include(object->m_MeshRenderer->WorldBounds());
}

// Ramps and platforms count through their poles. A pole that is null or has no mesh adds nothing.
void IncludePoles(engine::Box& bounds, const StiltedObject& object) {
    for (const engine::SceneObject* pole : object.m_Poles)
        if (const auto* mesh = pole ? pole->GetBelow<engine::MeshRenderer>() : nullptr)
            bounds.Include(mesh->WorldBounds());
}

engine::Box ComputeLevelBounds(const TerrainIsland& leftTerrain) {
    // Starts at the left bank. A box that started at the origin would take in the origin even
    // where the level lies elsewhere.
    engine::Box bounds{leftTerrain.GetTransform().Position(), {}};
    IncludeMeshes(bounds, TerrainIslands::m_Terrains);
    IncludeMeshes(bounds, WaterBlocks::m_WaterBlocks);
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) bounds.Include(vehicle->ComputeBounds());
    IncludeMeshes(bounds, ZedAxisVehicles::m_Vehicles);
    // Inactive joints are left out, so they can't stretch the box beyond the bridge.
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive()) bounds.Include(joint->Position());
    for (const Ramp* ramp : Ramps::m_Ramps) IncludePoles(bounds, *ramp);
    for (const Platform* platform : Platforms::m_Platforms) IncludePoles(bounds, *platform);
    IncludeMeshes(bounds, CustomShapes::m_Shapes);
    return bounds;
}

// Looks for the left bank first, because it is nearly always visible, and computing the bounds of the whole
// level takes longer.
bool IsLevelInSight(const TerrainIsland& leftTerrain) {
    const engine::Camera& camera = *Cameras::MainCamera();
    return camera.Sees(leftTerrain.m_MeshRenderer->WorldBounds()) ||
           camera.Sees(ComputeLevelBounds(leftTerrain));
}

// On a phone, a thumb that brushes the screen is enough to move the camera, and the buttons for the views are
// hidden in a tray. So the way back is shown as soon as a run is seen otherwise than the player has chosen.
bool IsAwayFromRunView() {
    return engine::Device::IsPhone() && GameStateSim::IsSimulatingWithoutPassOrFail() &&
           !CampaignTutorial::IsRunning() && !PointsOfView::IsShown(Profile::m_PointOfViewType);
}

// While building on a phone, the joints are lost as easily. Without one, nothing can be built.
bool IsBridgeOutOfSight() {
    // In the BUILD view the answer is no without a look at the joints: the button would only lead
    // to the view that is already shown.
    if (!engine::Device::IsPhone() || GameStateManager::GetState() != GameState::BUILD ||
        PointsOfView::IsShown(PointOfViewType::BUILD))
        return false;
    const engine::Rect visibleRect = PointOfView::ScreenRectBetweenBars();
    // Also true for an empty list, so a level without joints counts as out of sight once the
    // camera leaves the BUILD view.
    return std::ranges::none_of(BridgeJoints::m_Joints, [&](const BridgeJoint* joint) {
        return joint->IsActive() &&
               visibleRect.Contains(Cameras::MainCamera()->WorldToScreen(joint->Position()).XY());
    });
}

// While this is true, UpdateManual keeps the timer at 0, so the button can't appear over an open
// window or in the middle of pasting.
bool IsPlayerBusy() {
    return !ActivePanels::None() || ClipboardManager::ReadyToPaste();
}

}  // namespace

void Panel_Recenter::Created() {
    Connect(*m_RecenterButton, this, &Panel_Recenter::OnRecenter);
}

void Panel_Recenter::UpdateManual() {
    const TerrainIsland* leftTerrain = TerrainIslands::GetLeftTerrain();
    // Without a left bank there is nothing to measure from, and both the timer and the panel stay
    // as they were.
    if (!leftTerrain) return;
    const bool isLost =
        !IsPlayerBusy() && (IsAwayFromRunView() || IsBridgeOutOfSight() || !IsLevelInSight(*leftTerrain));
    // The time has to pass without a break: a single call that finds everything in sight sets it
    // back to 0, which also hides the panel below. Unscaled time keeps the delay the same at
    // whatever speed the simulation runs.
    m_DisplayTimer = isLost ? m_DisplayTimer + engine::Time::UnscaledFrameTime() : 0.0f;
    const bool isEditing = GameStateManager::GetState() == GameState::SANDBOX;
    Object().SetActive(m_DisplayTimer > (isEditing ? DISPLAY_DELAY_SECONDS_SANDBOX : DISPLAY_DELAY_SECONDS));
}

void Panel_Recenter::OnRecenter() {
    // Otherwise the time already collected would keep the button up while the camera is still
    // turning back.
    m_DisplayTimer = 0.0f;
    // Has to come first. It returns to the view the player chose and keeps that choice, whereas
    // the code below replaces it with SIM_LEFT during a run.
    if (IsAwayFromRunView())
        return PointsOfView::RotateTo(Profile::m_PointOfViewType, GameSettings::TransitionTimeSeconds());
    // Every state other than SIM, the editor included, goes back to the BUILD view.
    const bool isRunning = GameStateManager::GetState() == GameState::SIM;
    const PointOfViewType type = isRunning ? PointOfViewType::SIM_LEFT : PointOfViewType::BUILD;
    PointOfView* view = PointsOfView::GetPointOfView(type);
    if (!view) return;
    // The view is fitted to the objects before SnapTo uses it. The size for tutorials is set after
    // this, so that it has the last word.
    view->FrameObjects();
    if (isRunning)
        Profile::m_PointOfViewType = type;
    else if (GameManager::IsCurrentLevelTutorial())
        view->m_OrthographicsSize = GameSettings::TutorialOrthographicSize();
    PointsOfView::SnapTo(type);
}
