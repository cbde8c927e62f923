/*
 * Keeps two copies of a ramp's control points in step: those in the curve, which shape the deck,
 * and the handles, which are child objects. When the deck is rebuilt, the handles win: RefreshMesh
 * calls SyncControlPoints, which overwrites the curve. Edits such as flipping therefore change the
 * handles and then call RefreshMesh.
 */
#include <algorithm>

#include "foundation/Prefabs.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/SplineControlPoint.h"

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

// The part of Ramp for the control points of its curve.

namespace {

void MirrorHandles(const Ramp& ramp, Vector3 mirror) {
    // Mirrors about the ramp's origin: with a mirror of (-1, 1, 1), a handle at (2, 1) moves to
    // (-2, 1).
    for (const SplineControlPoint* handle : ramp.m_ControlPoints)
        handle->GetTransform().SetLocalPosition(Scale(handle->GetTransform().LocalPosition(), mirror));
}

}  // namespace

std::vector<Vector2> Ramp::GetControlPointPositions() const {
    std::vector<Vector2> points;
    // Reads the curve, so a moved handle shows up here only after SyncControlPoints.
    for (const engine::SplinePoint& point : m_SplineComputer->m_Points) points.push_back(point.position.XY());
    return points;
}

void Ramp::SetControlPoints(const std::vector<Vector2>& points) {
    if (points.empty()) return;
    SetSplineComputerControlPoints(points);
    SetRampControlPoints(points);
}

void Ramp::SetSplineComputerControlPoints(const std::vector<Vector2>& points) {
    m_SplineComputer->m_Points.clear();
    for (const Vector2 point : points) m_SplineComputer->m_Points.push_back({Vector3(point, 0.0f)});
}

void Ramp::SetRampControlPoints(const std::vector<Vector2>& points) {
    // The handles are children of the ramp, so clearing the list alone would leave them in the
    // scene.
    for (const SplineControlPoint* handle : m_ControlPoints) handle->Object().Discard();
    m_ControlPoints.clear();
    const SceneObject* prefab = Prefabs::Instance().m_SplineControlPoint;
    // Leaves the list of handles empty. SyncControlPoints then keeps the points that the curve
    // has.
    if (!prefab || !prefab->Get<SplineControlPoint>()) return;
    for (const Vector2 point : points) {
        SceneObject& handle = SceneObject::Copy(*prefab, &Object());
        handle.transform.SetLocalPosition({point, 0.0f});
        handle.SetActive(false);
        m_ControlPoints.emplace_back(handle.Get<SplineControlPoint>());
    }
}

// Uses the local positions, because converting to world coordinates and back would add a rounding error each
// time the level is loaded.
void Ramp::SyncControlPoints() {
    std::vector<Vector2> points;
    for (const SplineControlPoint* handle : m_ControlPoints)
        points.push_back(handle->GetTransform().LocalPosition().XY());
    if (!points.empty()) SetSplineComputerControlPoints(points);
}

void Ramp::ActivateControlPoints() {
    for (const SplineControlPoint* handle : m_ControlPoints) handle->Object().SetActive(true);
}

void Ramp::DeActivateControlPoints() {
    for (const SplineControlPoint* handle : m_ControlPoints) handle->Object().SetActive(false);
}

void Ramp::FlipHorizontal() {
    MirrorHandles(*this, {-1.0f, 1.0f, 1.0f});
    // Restores the order from left to right, on which PositionPoles relies. Handles at x 0, 2 and
    // 5 become 0, -2 and -5, and after reversing -5, -2 and 0.
    std::ranges::reverse(m_ControlPoints);
    RefreshMesh();
}

void Ramp::FlipVertical() {
    MirrorHandles(*this, {1.0f, -1.0f, 1.0f});
    RefreshMesh();
}

// Nothing calls this at present.
void Ramp::SetPivotToCenter() {
    // The handles move against the shift. If the origin of an unrotated ramp moves by (4, 1), a
    // handle at (0, 0) goes to (-4, -1) and keeps its place in the world.
    const Vector3 shift = ComputeDeckBounds().center - GetTransform().Position();
    GetTransform().SetPosition(GetTransform().Position() + shift);
    for (const SplineControlPoint* handle : m_ControlPoints)
        handle->GetTransform().SetLocalPosition(handle->GetTransform().LocalPosition() - shift);
    RefreshMesh();
}

Ramp* Ramp::Duplicate(Vector3 offset) const {
    Ramp* copy = Ramps::CreateRamp(GetTransform().Position() + offset, GetTransform().Rotation());
    if (!copy) return nullptr;
    Ramps::ApplyProxyToRamp(*copy, Ramps::MakeProxy(*this));
    // Has to come last, or the derived count would replace this one. It also rebuilds the mesh.
    copy->SetNumSegments(m_NumSegments);  // ApplyProxyToRamp derives it from the length
    return copy;
}
