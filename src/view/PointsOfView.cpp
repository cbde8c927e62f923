/*
 * Keeps a stored view for each way of looking at the level and moves the main camera between them.
 * Loading a layout fills m_PointsOfView and frames the level in the computed views, and a new
 * aspect ratio of the screen makes them be computed again. A stored view reaches the camera at
 * once through SetCameraImmediate, or gradually through CameraInterpolate. StoreCurrentView goes
 * the other way and saves the camera's pose in an entry. m_Pivot belongs to the camera's present
 * pose and is saved with it, so code that moves the camera must update it too.
 */
#include "view/PointsOfView.h"

#include "bridge/Bridge.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "game/GameStateSandbox.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/terrain/TerrainIsland.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "view/Bookends.h"
#include "view/CameraControl.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

using engine::Vector3;

namespace {

constexpr const char* NoBookendsForPivot =
    "Could not find left and right terrains to determine camera rotation pivot";

// Pivot, aspect ratio and type don't count, so BUILD and SIM_CENTER can be the same pose.
bool IsSamePose(const PointOfView& a, const PointOfView& b) {
    return a.m_Pos == b.m_Pos && a.m_Rot == b.m_Rot &&
           engine::Approximately(a.m_OrthographicsSize, b.m_OrthographicsSize);
}

// The view is framed before RotateTo, which reads its target from the stored entry. Framing
// restores the camera's pose, so the movement starts from what the player sees.
void ChooseSimView(PointOfViewType type) {
    if (PointOfView* view = PointsOfView::GetPointOfView(type)) view->FrameObjects();
    PointsOfView::RotateTo(type, GameSettings::TransitionTimeSeconds());
    Profile::m_PointOfViewType = type;
    Profile::Save();
}

}  // namespace

// Resets all six entries. The custom ones get only a provisional pose, but they must exist,
// because Set ignores a type that has no entry.
void PointsOfView::OnLayoutLoaded() {
    using enum PointOfViewType;
    m_Pivot = CalculatePivot() + Vector3(0.0f, GameSettings::PivotOffsetY());
    const float yaw = GameSettings::AngleViewYaw(), pitch = GameSettings::AngleViewPitch();
    // Assign to the existing entries, because other code may hold pointers to them.
    for (const PointOfView& view :
         {PointOfView(BUILD, m_Pivot, 0.0f, 0.0f, true), PointOfView(SIM_CENTER, m_Pivot, 0.0f, 0.0f, true),
          PointOfView(SIM_RIGHT, m_Pivot, -yaw, pitch, false),
          PointOfView(SIM_LEFT, m_Pivot, yaw, pitch, false), PointOfView(BUILD_CUSTOM, {}, 0.0f, 0.0f, false),
          PointOfView(SIM_CUSTOM, {}, 0.0f, 0.0f, false)})
        m_PointsOfView[view.m_Type] = view;
    FrameObjects();
}

// Snaps twice: the second time the entry holds the newly computed pose, while framing has put the
// camera back to the one from before.
void PointsOfView::FrameObjects() {
    using enum PointOfViewType;
    const bool isInMenu = GameStateManager::GetState() == GameState::MAIN_MENU;
    const PointOfViewType shown = isInMenu ? SIM_RIGHT : GameStateManager::GetDefaultPointOfViewType();
    SnapTo(shown);
    if (m_PointsOfView.empty()) return;
    m_PointsOfView[BUILD].FrameObjects();
    // Both views look straight along the z axis from the same default position and are framed by
    // the same steps, so one computation serves both.
    m_PointsOfView[SIM_CENTER].CopyFrom(m_PointsOfView[BUILD]);
    m_PointsOfView[SIM_RIGHT].FrameObjects();
    m_PointsOfView[SIM_LEFT].FrameObjects();
    SnapTo(shown);
}

// Frames the level again after an edit without moving the player's camera. Returns whether the
// view for building has changed, or false if no views exist yet.
bool PointsOfView::FrameEditedLevel() {
    using enum PointOfViewType;
    if (m_PointsOfView.empty()) return false;
    StoreCurrentView(BUILD_CUSTOM);
    // The copy must follow StoreCurrentView, because OnLayoutLoaded overwrites the custom entries
    // and moves the camera.
    const auto before = m_PointsOfView;
    OnLayoutLoaded();
    for (const PointOfViewType own : {BUILD_CUSTOM, SIM_CUSTOM}) m_PointsOfView[own] = before.at(own);
    SetCameraImmediate(m_PointsOfView[BUILD_CUSTOM]);
    const PointOfView &old = before.at(BUILD), &now = m_PointsOfView[BUILD];
    return old.m_Pos != now.m_Pos || old.m_OrthographicsSize != now.m_OrthographicsSize;
}

void PointsOfView::ReframeIfAspectRatioChanged() {
    using enum PointOfViewType;
    // The view for building is computed only after the run, because the run may have removed a sunk vehicle,
    // which then wouldn't be framed.
    const bool isRunning = GameStateManager::GetState() == GameState::SIM;
    // Framing would cancel a camera movement in progress, so it waits. The stored aspect ratio
    // still differs then, and a later call does the work.
    if (m_PointsOfView.empty() || CameraInterpolate::IsActive() || CampaignTutorial::IsRunning() ||
        m_PointsOfView[isRunning ? SIM_CENTER : BUILD].m_AspectRatio == engine::Screen::Aspect())
        return;
    const auto before = m_PointsOfView;
    for (const PointOfViewType type : {SIM_CENTER, SIM_RIGHT, SIM_LEFT}) m_PointsOfView[type].FrameObjects();
    if (!isRunning) m_PointsOfView[BUILD].CopyFrom(m_PointsOfView[SIM_CENTER]);

    // Gives `view` the new frame of the first listed type whose old pose it had. A view that the
    // player has moved matches none and stays as it is. CopyFrom leaves out the rotation, which is
    // equal anyway.
    const auto follow = [&](PointOfView& view, std::initializer_list<PointOfViewType> types) {
        for (const PointOfViewType type : types) {
            if (!IsSamePose(view, before.at(type))) continue;
            view.CopyFrom(m_PointsOfView[type]);
            return true;
        }
        return false;
    };
    follow(m_PointsOfView[SIM_CUSTOM], {SIM_CENTER, SIM_RIGHT, SIM_LEFT});
    if (!isRunning) follow(m_PointsOfView[BUILD_CUSTOM], {BUILD});
    PointOfView shown = GetCurrentView();
    if (IsSamePose(shown, GameStateSandbox::m_ViewBesideMenu))
        return GameStateSandbox::FrameLevelBesideMenu();
    // BUILD comes last because it often had the same pose as SIM_CENTER, and during a run it still
    // holds the old frame.
    if (follow(shown, {SIM_CENTER, SIM_RIGHT, SIM_LEFT, BUILD})) SetCameraImmediate(shown);
}

Vector3 PointsOfView::CalculatePivot() {
    const float x = GetBookendsMidPointX();
    return {x, GetBookendsMidPointY()};
}

// Banks at x = -6 and x = 10 give 2. Without both banks the result is 0.
float PointsOfView::GetBookendsMidPointX() {
    const auto ends = Bookends::Find(NoBookendsForPivot);
    return ends ? (ends->left.GetTransform().Position().x + ends->right.GetTransform().Position().x) / 2.0f
                : 0.0f;
}

float PointsOfView::GetBookendsMidPointY() {
    const auto points = Bookends::FindSpawnPoints(NoBookendsForPivot);
    return points ? (points->first.y + points->second.y) / 2.0f : 0.0f;
}

// Returns null, with a warning, if the type has no entry.
PointOfView* PointsOfView::GetPointOfView(PointOfViewType type) {
    if (const auto found = m_PointsOfView.find(type); found != m_PointsOfView.end()) return &found->second;
    engine::LogWarning("Cannot find Point of View " + engine::NameOf(type) + " to interpolate to");
    return nullptr;
}

void PointsOfView::Set(PointOfViewType type, Vector3 pivot, Vector3 pos, engine::Quaternion rot,
                       float orthographicSize) {
    // Without this test, operator[] would add an entry, and the checks for an empty m_PointsOfView
    // would no longer hold.
    if (!m_PointsOfView.contains(type)) return;
    PointOfView& view = m_PointsOfView[type];
    view.m_Pivot = pivot;
    view.m_Pos = pos;
    view.m_Rot = rot;
    view.m_OrthographicsSize = orthographicSize;
}

void PointsOfView::StoreCurrentView(PointOfViewType type) {
    Set(type, m_Pivot, Cameras::MainTransform().Position(), Cameras::MainTransform().Rotation(),
        Cameras::GetOrthographicSize());
}

// Leaves the pivot unset. Before the result goes to SetCameraImmediate, CopyFrom must supply one.
PointOfView PointsOfView::GetCurrentView() {
    PointOfView view;
    view.m_Pos = Cameras::MainTransform().Position();
    view.m_Rot = Cameras::MainTransform().Rotation();
    view.m_OrthographicsSize = Cameras::GetOrthographicSize();
    return view;
}

bool PointsOfView::IsShown(PointOfViewType type) {
    const auto found = m_PointsOfView.find(type);
    return found != m_PointsOfView.end() && IsSamePose(GetCurrentView(), found->second);
}

void PointsOfView::SetCameraImmediate(const PointOfView& view) {
    CameraInterpolate::Cancel();
    m_Pivot = view.m_Pivot;
    Cameras::SetOrthographicSize(view.m_OrthographicsSize);
    Cameras::MainTransform().SetPositionAndRotation(view.m_Pos, view.m_Rot);
    Bridge::RefreshZoomDependentVisibility();
    CameraControl::RegisterTransformUpdate();
}

// Replaces the stored pivot with the one found from the camera's pose. If the type has no entry,
// the camera stays where it is.
void PointsOfView::SnapTo(PointOfViewType type) {
    RotateTo(type, 0.0f);
    UpdatePivotBasedOnCamera();
}

void PointsOfView::RotateTo(PointOfViewType type, float durationSeconds) {
    const PointOfView* view = GetPointOfView(type);
    if (!view) return;
    const bool isShown = CameraAlreadyAtPointOfView(*view) &&
                         engine::Approximately(view->m_OrthographicsSize, Cameras::GetOrthographicSize());
    // Even when the view is already shown, this call cancels a movement in progress and restores
    // the view's pivot.
    if (engine::Approximately(durationSeconds, 0.0f) || isShown ||
        DesiredPointOfViewIsTooDifferentFromCurrentView(*view))
        return SetCameraImmediate(*view);
    CameraInterpolate::SlerpTo(view->m_Pivot, view->m_Pos, view->m_Rot, view->m_OrthographicsSize,
                               durationSeconds, true);
}

bool PointsOfView::DesiredPointOfViewIsTooDifferentFromCurrentView(const PointOfView& view) {
    constexpr float MaxDegrees = 120.0f;  // a camera that turns further jumps instead
    return AngleBetween(view.m_Rot, Cameras::MainTransform().Rotation()) > MaxDegrees;
}

// Ignores the orthographic size, which RotateTo compares itself.
bool PointsOfView::CameraAlreadyAtPointOfView(const PointOfView& view) {
    return view.m_Pos == Cameras::MainTransform().Position() &&
           view.m_Rot == Cameras::MainTransform().Rotation();
}

void PointsOfView::UpdatePivotBasedOnCamera() {
    UpdatePivotBasedOnCameraDisplacement({});
}

// Finds the pivot as if the camera were displaced, without moving it, and returns how far the
// pivot has moved. If the line of sight misses the plane, the pivot stays and the result is zero.
Vector3 PointsOfView::UpdatePivotBasedOnCameraDisplacement(Vector3 displacement) {
    const Vector3 old = m_Pivot;
    m_Pivot = Utils::FindHitOnPlane(
                  {Cameras::MainTransform().Position() + displacement, Cameras::MainTransform().Forward()})
                  .value_or(old);
    return m_Pivot - old;
}

// Keeps the grabbed point of the world under the pointer. If x = 4 was grabbed and the pointer is
// now over x = 6, the camera moves by -2. Zero fingers pass the first test, so that a mouse can
// pan too.
void PointsOfView::PanPivot(Vector3 initialClickPosition) {
    const int numFingers = GameInput::GetNumFingers();
    if (numFingers > 0 && numFingers != GameStateCommonInput::NumFingersToPan()) return;
    const Vector3 point = Cameras::MainCamera()->ScreenToWorld(GameInput::GetMousePosition());
    if (engine::Approximately(point.x, initialClickPosition.x) &&
        engine::Approximately(point.y, initialClickPosition.y))
        return;
    Cameras::MainTransform().SetPosition(Cameras::MainTransform().Position() +
                                         (initialClickPosition - point));
    UpdatePivotBasedOnCamera();
    CameraControl::RegisterTransformUpdate();
}

void PointsOfView::OnRightView() {
    ChooseSimView(PointOfViewType::SIM_RIGHT);
}

void PointsOfView::OnLeftView() {
    ChooseSimView(PointOfViewType::SIM_LEFT);
}

// Frames SIM_CENTER alone, so its pose may differ from BUILD's afterwards.
void PointsOfView::OnCenterView() {
    ChooseSimView(PointOfViewType::SIM_CENTER);
}
