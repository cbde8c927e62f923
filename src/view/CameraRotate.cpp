#include "view/CameraRotate.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "foundation/GameStateManager.h"
#include "input/GameInput.h"
#include "progress/Profile.h"
#include "ui/menus/ActivePanels.h"
#include "view/CameraControl.h"
#include "view/PointsOfView.h"

FIELDS_OF(CameraRotate, m_SensitivityX, m_SensitivityY)

namespace {

bool PlayerTurnsView() {
    using enum BindingType;
    if (GameStateManager::GetState() != GameState::SIM || !GameInput::IsDown(ROTATE_SIM_CAMERA)) return false;
    if (GameInput::IsDown(DRAW_BUILD_PAN) || GameInput::IsDown(PAN_WITH_MOUSE)) return false;
    return !ActivePanels::AnyLocksCamera();
}

}  // namespace

void CameraRotate::Update() {
    if (!PlayerTurnsView()) return;
    const engine::Vector2 movement = GameInput::GetMouseMovement() * Profile::m_CameraRotateSpeedNormalized;
    const float yaw = movement.x * m_SensitivityX, pitch = -movement.y * m_SensitivityY;
    // An active CameraControl moves the camera itself. The game's own scene has none.
    CameraControl* control = CameraControl::instance();
    if (control && control->isSimActive) return control->RotMouse({yaw, pitch});
    Turn(yaw, pitch);
}

void CameraRotate::Turn(float yaw, float pitch) {
    constexpr engine::Vector3 Up(0.0f, 1.0f);
    engine::Transform& pose = GetTransform();
    pose.RotateAround(PointsOfView::m_Pivot, Up, yaw);
    // The angle by which the camera looks down. It goes on beyond 90 degrees, so that the clamp below works
    // near the vertical.
    const float angle = engine::Atan2(-pose.Forward().y, pose.Up().y) * engine::RadiansToDegrees;
    pose.RotateAround(PointsOfView::m_Pivot, pose.Right(), std::clamp(angle + pitch, 0.0f, 90.0f) - angle);
}
