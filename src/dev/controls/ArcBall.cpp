/*
 * Keeps a camera on a sphere around the origin and lets its turning and zooming glide to a stop.
 * Each Update moves the position along the camera's axes, normalizes it to a direction and
 * rebuilds the axes from that.
 */
#include "dev/controls/ArcBall.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/scene/Transform.h"

FIELDS_OF(ArcBall, radius, minRadius, maxRadius, targetRadius)

void ArcBall::Started() {
    GetTransform().SetPosition({radius, 0.0f, 0.0f});
}

void ArcBall::Update() {
    constexpr float UnitsPerPixel = 0.02f;
    // After the button is released, the ball goes on turning and slows down.
    const engine::Vector2 mouse = engine::Input::IsMouseHeld(0)
                                      ? engine::Input::PointerMovement() * UnitsPerPixel
                                      : engine::Vector2(mouseX, mouseZ) * 0.8f;
    mouseX = mouse.x;
    mouseZ = mouse.y;
    const engine::Vector3 direction =
        (GetTransform().Position() + (right * mouseX - up * mouseZ) * (radius / 4.0f)).Normalized();
    // Both axes are made perpendicular to the new direction again, so errors don't add up.
    right = Cross(up, direction).Normalized();
    up = Cross(direction, right).Normalized();
    Zoom(engine::Input::Wheel());
    GetTransform().SetPositionAndRotation(direction * radius,
                                          engine::Quaternion::LookRotation(-direction, up));
}

void ArcBall::Zoom(float wheel) {
    if (wheel > 0.0f) targetRadius = std::max(targetRadius / 1.1f, minRadius);
    if (wheel < 0.0f) targetRadius = std::min(targetRadius * 1.1f, maxRadius);
    // Covers a tenth of the remaining way per call: from 5 towards 8, first 5.3, then 5.57.
    radius += (targetRadius - radius) * 0.1f;
}
