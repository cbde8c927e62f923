#include "view/CameraControl.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/Vec2Fields.h"
#include "physics/math/shapes/PolygonIntersection.h"
#include "view/UtilsPicking.h"

using engine::Quaternion;
using engine::Vector3;
using Kelo::Math::Vec2;
using KeloPhysics::PolygonShape;
namespace Input = engine::Input;

FIELDS_OF(CameraControl, autoUpdate, handleZoom, rotScale, pitchLimits, cam, cameraDistanceZ,
          minAllowedOffsetLength, drawBounds)

CameraControl* CameraControl::instance() {
    return current;
}

void CameraControl::RegisterTransformUpdate() {
    if (current && current->isSimActive) current->Update_Manual_AfterExternalTransformations();
}

void CameraControl::Enabled() {
    current = this;
}

void CameraControl::Disabled() {
    if (current == this) current = nullptr;
}

void CameraControl::Started() {
    RegisterTransformUpdate();
}

void CameraControl::Init(const Kelo::Math::Bounds2& bounds) {
    focusBounds = bounds;
    RegisterTransformUpdate();
}

void CameraControl::Update() {
    if (!autoUpdate) return;
    mousePanDown = Input::IsMouseHeld(0) || Input::IsMouseHeld(2);
    mouseRotDown = Input::IsMouseHeld(1);
    Update_Manual({}, mousePanDown, mouseRotDown, handleZoom);
}

void CameraControl::LateUpdate() {
    if (autoUpdate) prevMouseScreenPos = Input::PointerPosition();
}

void CameraControl::Update_Manual(Vec2 mouseDelta, bool doPan, bool doRotate, bool doZoom) {
    const Vec2 pointer = Input::PointerPosition();
    if (Input::MouseWentDown(0) || Input::MouseWentDown(1) || Input::MouseWentDown(2))
        prevMouseScreenPos = pointer;
    if (mouseDelta == Vec2::zero) mouseDelta = pointer - prevMouseScreenPos;
    if (doPan) {
        const float pixel =
            cam->m_IsOrthographic ? 2.0f * cam->m_OrthographicSize / engine::Screen::Size().y : 1.0f;
        PanMouse(mouseDelta * -pixel, false);
    }
    if (doRotate) RotMouse({mouseDelta.x * rotScale.x, mouseDelta.y * rotScale.y});
    if (doZoom) ZoomMouse();
}

void CameraControl::Update_Manual_AfterExternalTransformations() {
    const engine::Transform& pose = cam->GetTransform();
    const Vec2 displacement(pose.DirectionToLocal(pose.Position() - CameraPosition()));

    // When the camera looks up or down by more than about 45 degrees, its forward has only a short horizontal
    // part. Then take the heading from the top of the image.
    const Vector3 forward = pose.Forward();
    const Vector3 heading = forward.y * forward.y > 0.49f ? pose.Up() : forward;
    const float yaw = engine::Atan2(-heading.x, heading.z) * engine::RadiansToDegrees;
    const Vector3 ahead = Quaternion::AngleAxis(yaw, {0.0f, 1.0f}) * forward;
    mouseYawPitch = {-yaw, -engine::Atan2(ahead.y, ahead.z) * engine::RadiansToDegrees};
    PanMouse(displacement, true);
}

// Moves the view, then makes the point of the level nearest to the view's middle the new anchor. The middle
// can't get further away from the anchor than `maxDistance`.
void CameraControl::PanMouse(Vec2 displacement, bool force) {
    if (displacement == Vec2::zero && !force) return;
    offsetFromAnchor += displacement;
    RecalcCamPosition();

    const Vec2 nearest = GetClosestPoint(FocusBoundsInView(), Vec2::zero);
    MoveAnchorBehind(nearest);
    // A perspective camera has no size, and counts like one of size 10.
    const float maxDistance =
        (cam->m_IsOrthographic ? 0.9f * cam->m_OrthographicSize : 9.0f) + minAllowedOffsetLength;
    offsetFromAnchor = nearest.magnitude() > maxDistance ? nearest.normalized() * -maxDistance : -nearest;
    RecalcCamPosition();
}

// The focus bounds as a polygon in the camera's local x and y.
PolygonShape CameraControl::FocusBoundsInView() const {
    const engine::Transform& pose = cam->GetTransform();
    // From behind the level, the corners would run in the opposite direction, which PolygonShape doesn't
    // allow.
    const float mirror = pose.Forward().z < 0.0f ? -1.0f : 1.0f;
    const Vec2 size = focusBounds.size();
    PolygonShape shape = PolygonShape::FromRect(focusBounds.center(), {mirror * size.x, size.y});
    shape.radius = 0.0f;
    for (Vec2& corner : shape.verts) corner = Vec2(pose.PointToLocal({corner.x, corner.y}));
    shape.CacheLengths();

    const std::vector<Vec2>& corners = shape.verts;
    // From the side, the rectangle looks like a line.
    if (std::min(Distance(corners[0], corners[1]), Distance(corners[1], corners[2])) >= 1e-4f) return shape;
    engine::LogInfo("Handling parallel projections for camera controller");
    return PolygonShape::FromSegment(corners[0], corners[2], 0.0f);
}

// Moves the anchor to where the level's plane lies behind a point of the view. If the camera looks along that
// plane, uses an upright plane that faces the camera.
void CameraControl::MoveAnchorBehind(Vec2 pointInView) {
    const engine::Transform& pose = cam->GetTransform();
    const Vector3 origin = pose.PointToWorld({pointInView.x, pointInView.y}), forward = pose.Forward();
    const bool looksAlongLevel = forward.z * forward.z < 1e-10f;
    const Vector3 point = looksAlongLevel ? Vector3(0.0f, focusBounds.min.y) : Vector3();
    const Vector3 normal = looksAlongLevel ? Vector3(forward.XY()) : Vector3(0.0f, 0.0f, 1.0f);
    auto hit = Utils::FindHitOnPlane({origin - forward, forward}, point, normal);
    if (!hit) hit = Utils::FindHitOnPlane({origin + forward, -forward}, point, normal);
    if (hit) anchorPos = Vec2(*hit);
}

Vec2 CameraControl::GetClosestPoint(const PolygonShape& testShape, Vec2 pos) {
    const PolygonShape point = PolygonShape::FromCircle(pos, 0.0f);
    const auto closest = Kelo::Collide::PolygonIntersection::CalcClosestPoint({testShape, {}, point, {}});
    return closest.distance < 0.0f ? pos : closest.pointInLocalA;
}

void CameraControl::RotMouse(Vec2 deltaYawPitch) {
    float yaw = mouseYawPitch.x + deltaYawPitch.x;
    if (yaw < 0.0f) yaw += 360.0f;
    if (yaw >= 360.0f) yaw -= 360.0f;
    mouseYawPitch = {engine::Clamp(yaw, 0.0f, 360.0f),
                     engine::Clamp(mouseYawPitch.y + deltaYawPitch.y, pitchLimits.x, pitchLimits.y)};
    cam->GetTransform().SetRotation(Quaternion::FromEuler({mouseYawPitch.y, mouseYawPitch.x, 0.0f}));
    RecalcCamPosition();
}

void CameraControl::ZoomMouse() {
    const float notches = Input::Wheel();
    if (notches == 0.0f) return;
    if (cam->m_IsOrthographic) {
        cam->m_OrthographicSize = std::max(0.1f, cam->m_OrthographicSize + notches);
    } else {
        const Vector3 position = cam->GetTransform().LocalPosition();
        cam->GetTransform().SetLocalPosition({position.XY(), std::min(0.0f, position.z + notches)});
    }
    PanMouse(Vec2::zero, true);
}

Vector3 CameraControl::CameraPosition() const {
    const Vector3 fromAnchor(offsetFromAnchor.x, offsetFromAnchor.y, cameraDistanceZ);
    return Vector3(anchorPos.x, anchorPos.y) + cam->GetTransform().DirectionToWorld(fromAnchor);
}

void CameraControl::RecalcCamPosition() {
    cam->GetTransform().SetPosition(CameraPosition());
}

void CameraControl::DrawGizmos() const {
    using KeloPhysics::Viewers::GlDrawer;
    const Vector3 anchor(anchorPos.x, anchorPos.y);
    const Vector3 offset = cam->GetTransform().DirectionToWorld({offsetFromAnchor.x, offsetFromAnchor.y});
    GlDrawer::DrawLine(anchor, anchor + offset, {1.0f, 1.0f, 0.0f});
    GlDrawer::SetColor(engine::Color::White());
    if (drawBounds)
        GlDrawer::DrawWireSquareXY(engine::Vector2(focusBounds.center()),
                                   engine::Vector2(focusBounds.size()));
    GlDrawer::SetColor({0.0f, 1.0f, 0.0f});
    GlDrawer::DrawCircle(anchor, 0.5f, 0.0f);
}
