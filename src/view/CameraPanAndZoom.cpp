/*
 * Finds the point of the level's plane under the pointer in each update and moves the camera
 * relative to it. The wheel acts first, then a drag shifts the camera until the grabbed point is
 * under the pointer again.
 */
#include "view/CameraPanAndZoom.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Interface.h"
#include "view/UtilsPicking.h"

FIELDS_OF(CameraPanAndZoom, scrollWheelSpeedScale, minCameraDistance)

void CameraPanAndZoom::Created() {
    camera = Object().Get<engine::Camera>();
    // The near clip plane must not reach the point that the camera moves towards.
    minCameraDistance = std::max(minCameraDistance, 1.1f * camera->m_NearClip);
}

void CameraPanAndZoom::Update() {
    const auto point = PointUnderPointer();
    const float change = 0.1f * engine::Input::Wheel() * scrollWheelSpeedScale;  // a tenth for each notch
    // Dolly() moves the camera along the line through this point, so the point stays under the
    // pointer and still holds for the drag below.
    if (point && change != 0.0f) Dolly(*point, change);

    const bool isHeld = engine::Input::IsMouseHeld(0) || engine::Input::IsMouseHeld(2);
    if (!isHeld) initialTouchPoint.reset();
    // Only the start of a press can grab a point, so a press that begins over the interface drags
    // nothing until released.
    if (isHeld && !isMouseDown) OnMouseDown_Manual();
    isMouseDown = isHeld;
    if (point && initialTouchPoint)
        GetTransform().SetPosition(GetTransform().Position() - (*point - *initialTouchPoint));
}

void CameraPanAndZoom::OnMouseDown_Manual() {
    if (!engine::IsPointerOverInterface()) initialTouchPoint = PointUnderPointer();
}

std::optional<engine::Vector3> CameraPanAndZoom::PointUnderPointer() const {
    return Utils::FindHitOnPlane(camera->ScreenRay(engine::Input::PointerPosition()));
}

void CameraPanAndZoom::Dolly(engine::Vector3 target, float change) {
    const engine::Vector3 away = GetTransform().Position() - target;
    // With a change of -0.1, a distance of 20 becomes 18. The minimum keeps the camera from
    // passing the target.
    const float distance = std::max(minCameraDistance, (change + 1.0f) * away.Length());
    GetTransform().SetPosition(target + away.Normalized() * distance);
}
