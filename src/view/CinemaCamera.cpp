/*
 * Plays a camera move while a key is held in the simulation. SaveStart() and SaveEnd() record
 * poses, and UpdateManual() starts the move on the first frame with the key held and undoes its
 * side effects on release. With a vehicle the camera keeps its distance along x; without one it
 * interpolates to the end pose.
 */
#include "view/CinemaCamera.h"

#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameStateManager.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "ui/GameUI.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

namespace {

constexpr engine::KeyCode CinemaKey = engine::FunctionKey(5);

void SetCinemaCamera(engine::Vector3 pos, engine::Quaternion rot, float orthographicSize) {
    Cameras::MainTransform().SetPositionAndRotation(pos, rot);
    // The pivot is derived from the camera, so the new pose has to be in place first.
    PointsOfView::UpdatePivotBasedOnCamera();
    Cameras::SetOrthographicSize(orthographicSize);
}

// Moves the camera along x only, using the first chassis found; without a chassis it stays put.
void FollowVehicle(const Vehicle& vehicle, float distance) {
    for (const VehicleSyncTarget* target : vehicle.Object().GetAllBelow<VehicleSyncTarget>()) {
        if (target->m_VehicleSyncPart != VehicleSyncPart::CHASSIS) continue;
        engine::Vector3 pos = Cameras::MainTransform().Position();
        pos.x = target->GetTransform().Position().x - distance;
        return Cameras::MainTransform().SetPosition(pos);
    }
}

}  // namespace

bool CinemaCamera::Activated() {
    return GameStateManager::GetState() == GameState::SIM && engine::Input::IsHeld(CinemaKey);
}

void CinemaCamera::UpdateManual() {
    if (Activated()) {
        // A vehicle to follow makes the end pose unnecessary.
        if (!m_StartInitialized || (!m_EndInitialized && !m_Vehicle))
            return engine::LogWarning("Use cin_start and cin_end to define start/end for camera animation");
        // The exchange lets this block run once per key press.
        if (!std::exchange(m_Started, true)) {
            StartInterpolate();
            m_HudOnWhenStarted = GameUI::HudIsActive();
            GameUI::DisableHud();
        }
        if (m_Vehicle) FollowVehicle(*m_Vehicle, m_VehicleDistX);
    }
    // Tests m_Started rather than Activated(), so a release after the simulation state has ended
    // still cleans up.
    if (!m_Started || !engine::Input::WentUp(CinemaKey)) return;
    CameraInterpolate::Cancel();
    m_Started = false;
    // The HUD comes back only if it was on before the move.
    if (std::exchange(m_HudOnWhenStarted, false)) GameUI::EnableHud();
}

void CinemaCamera::SaveStart(Vehicle* vehicle) {
    m_StartPos = Cameras::MainTransform().Position();
    m_StartRot = Cameras::MainTransform().Rotation();
    m_StartPivot = PointsOfView::m_Pivot;
    m_StartOrthographicSize = Cameras::GetOrthographicSize();
    m_Vehicle = vehicle;
    // If the vehicle spawns at x = 10 and the camera is at 4, the distance is 6; with the chassis
    // at 25 the camera goes to 19.
    if (vehicle) m_VehicleDistX = vehicle->m_SpawnPos.x - m_StartPos.x;
    m_StartInitialized = true;
}

void CinemaCamera::SaveEnd() {
    m_EndPos = Cameras::MainTransform().Position();
    m_EndRot = Cameras::MainTransform().Rotation();
    m_EndPivot = PointsOfView::m_Pivot;
    m_EndOrthographicSize = Cameras::GetOrthographicSize();
    m_EndInitialized = true;
}

void CinemaCamera::RestoreStart() {
    SetCinemaCamera(m_StartPos, m_StartRot, m_StartOrthographicSize);
}

void CinemaCamera::RestoreEnd() {
    SetCinemaCamera(m_EndPos, m_EndRot, m_EndOrthographicSize);
}

void CinemaCamera::StartInterpolate() {
    RestoreStart();
    if (!m_Vehicle)
        CameraInterpolate::SlerpTo(m_EndPivot, m_EndPos, m_EndRot, m_EndOrthographicSize, m_DurationSeconds,
                                   m_Ease);
}
