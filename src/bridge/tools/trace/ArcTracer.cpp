/*
 * Keeps the arc between two ends as a spline whose two points belong to handleA and handleB, and
 * draws it as a line sampled from that spline. A drawing begins with StartDrawingFrom, continues
 * with ContinueDrawingTo for each new end, and closes with Finish, which rejects arcs that are too
 * short. The handles write their tangents straight into the spline, so code that moves a handle or
 * an end has to call UpdateArcTracerLine afterwards, or the line on screen keeps the old curve.
 * While the arc is visible, Update also keeps the line's width and the length box up to date.
 */
#include "bridge/tools/trace/ArcTracer.h"

#include <algorithm>
#include <utility>

#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/trace/ArcTracerHandle.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/utils/UtilsFormat.h"
#include "foundation/utils/UtilsLayers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"
#include "view/PointOfView.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

FIELDS_OF(ArcTracer, arcTracerSpline, m_HandleNotVisible, handleA, handleB)

namespace {

// Mirrors a vector: the part along `normal`, which must have length 1, changes sign and the rest
// stays. With the normal (0, 1), (3, -2.4) becomes (3, 2.4). The sign of the normal makes no
// difference.
Vector2 Reflected(Vector2 vector, Vector2 normal) {
    return vector - normal * (2.0f * Dot(vector, normal));
}

ToolTip* LengthBox() {
    return GameUI::m_Instance ? GameUI::m_Instance->m_TraceLineToolTip.Get() : nullptr;
}

// In an upper corner, where the magnifier isn't.
void MoveToCorner(ToolTip& box) {
    constexpr float Gap = 8.0f;
    const engine::Element& element = *box.m_RectTransform;
    const engine::Rect free = PointOfView::ScreenRectBetweenBars();
    // A box of 120 by 40 gives (68, 28): half its size plus the gap on both axes.
    const Vector2 toMiddle = element.Size() * 0.5f + Vector2(Gap, Gap);
    box.SetScreenPos(free.Max(), -toMiddle.x, -toMiddle.y);
    // The box has to be in the first corner already, because this tests it where it is now.
    if (Cameras::m_Instance->m_PIP_Camera->Covers(element))
        box.SetScreenPos({free.Min().x, free.Max().y}, toMiddle.x, -toMiddle.y);
}

bool CoversJoint(const engine::Element& box) {
    const auto inLevel = [](Vector2 corner) { return Utils::GetWorldPointFromScreenPos(corner).XY(); };
    const engine::Rect pixels = box.PixelRect();
    const auto rect = engine::Rect::FromCorners(inLevel(pixels.Min()), inLevel(pixels.Max()));
    return !BridgeJoints::CollectJointsInRect(rect).empty();
}

}  // namespace

void ArcTracer::Update() {
    if (!Cameras::MainCamera() || !IsTracerVisible()) return;
    UpdateLengthBox();
    // TRACE_LINE_WIDTH is the width at a camera size of 10, WidthAtZoom takes that at a size of 1.
    if (m_ArcLine) m_ArcLine->m_Width = ToolLines::WidthAtZoom(TRACE_LINE_WIDTH * 10.0f);
    if (m_HandleNotVisible)
        m_HandleNotVisible->transform.SetPosition(
            Utils::GetWorldPointFromScreenPos(engine::Screen::Size() / 2.0f));
}

void ArcTracer::OnLayoutLoaded() {
    // Replaces the line of an earlier call, so there is one at most.
    ToolLines::Destroy(m_ArcLine);
    // Seen on paper as well as on the road that fills the arc.
    constexpr auto Blue = engine::Color::FromBytes(46, 147, 209);
    m_ArcLine = &ToolLines::Make("ArcLine", Utils::FOREGROUND_LAYER, Blue);
    // As a child of the tracer, the line disappears and returns with it in BridgeTrace::Hide and
    // UnHide.
    m_ArcLine->Object().SetParent(&Object());
}

void ArcTracer::StartDrawingFrom(Vector2 point) {
    // Each new arc starts with mirrored handles, even if they were unlocked for the one before.
    LockTangents();
    handleA->SetEndPoint(point);
    HideHandles();
}

// The handles are calculated before B moves, so they are one call behind the pointer.
void ArcTracer::ContinueDrawingTo(Vector2 point) {
    CalculateHandlePositions();
    handleB->SetEndPoint(point);
    UpdateABDistance();
    arcTracerSpline->Object().SetActive(true);
    ToolLines::SetVisible(m_ArcLine, true);
    Flip();
}

bool ArcTracer::Finish() {
    // B can still be almost at A here. Clear hides the arc but keeps its points, so the next
    // ContinueDrawingTo brings it back.
    if (GetArcDistance() < MIN_ARC_DISTANCE) {
        Clear();
        return false;
    }
    UpdateABDistance();
    TraceNodes();
    return true;
}

void ArcTracer::UpdateABDistance() {
    // The handles keep their own copy of the distance for CapHandleLength, so it must be renewed
    // whenever an end moves.
    for (ArcTracerHandle* handle : Handles()) handle->SetABDistance(GetArcDistance());
}

void ArcTracer::Clear() {
    arcTracerSpline->Object().SetActive(false);
    ToolLines::SetVisible(m_ArcLine, false);
}

bool ArcTracer::IsTracerVisible() const {
    return arcTracerSpline->Object().IsActive();
}

// Drops the bends that the player made and starts again from the shape's default handles. A flat
// arc needs no Flip, because its handles have zero length. TraceNodes redraws the line and also
// shows the handles, which SetShapeSilent avoids.
void ArcTracer::SetShape(ArcShape shape) {
    m_ArcShape = shape;
    CalculateHandlePositions();
    if (shape == ArcShape::CURVED) Flip();
    TraceNodes();
}

float ArcTracer::GetDefaultSag() const {
    // The last value is for a number that is neither shape, which gives an arc between the two.
    return m_ArcShape == ArcShape::CURVED ? 0.4f : m_ArcShape == ArcShape::FLAT ? 0.0f : 0.3f;
}

float ArcTracer::GetDefaultTension() const {
    return m_ArcShape == ArcShape::CURVED ? 0.6f : m_ArcShape == ArcShape::FLAT ? 0.0f : 0.5f;
}

// Both handles point to a position below the middle between A and B. Flip() then turns them upwards.
void ArcTracer::CalculateHandlePositions() {
    // From A (0, 0) to B (10, 0), `down` is (0, -10) and the sag of a curved arc is 0.4, so the
    // peak is at (5, -4). With a tension of 0.6 the handles become (3, -2.4) and (-3, -2.4), and
    // Flip makes them (3, 2.4) and (-3, 2.4).
    const Vector2 chord = Chord();
    // The chord turned by a quarter, at full length, so that the sag scales with the distance. The
    // two cases make it point downwards whether the arc is drawn to the right or to the left.
    const Vector2 down = chord.x > 0.0f ? Vector2(chord.y, -chord.x) : Vector2(-chord.y, chord.x);
    const Vector2 peak = handleA->GetEndPoint() + chord * 0.5f + down * GetDefaultSag();
    for (ArcTracerHandle* handle : Handles())
        handle->MoveHandleTo((peak - handle->GetEndPoint()) * GetDefaultTension(), false);
}

// Mirrors both handles across the chord, so a second call undoes the first.
void ArcTracer::Flip() {
    for (ArcTracerHandle* handle : Handles())
        handle->MoveHandleTo(Reflected(handle->GetHandlePosition(), ComputeNormal()), false);
    UpdateArcTracerLine();
}

void ArcTracer::TraceNodes() {
    UpdateArcTracerLine();
    ShowHandles();
}

void ArcTracer::UpdateArcTracerLine() {
    constexpr int PointsPerMetre = 8;
    if (!m_ArcLine) return;
    // A length of 3.2 gives 24 points. One that rounds to 0 still gives the two ends, and keeps
    // the division by `count - 1` below valid.
    const int count = std::max(PointsPerMetre * engine::RoundToInt(GetArcLength()), 2);
    m_ArcLine->m_Points.clear();
    for (int i = 0; i < count; i++)
        m_ArcLine->m_Points.push_back(PointAt(static_cast<float>(i) / static_cast<float>(count - 1)));
}

Vector2 ArcTracer::Chord() const {
    return handleB->GetEndPoint() - handleA->GetEndPoint();
}

Vector3 ArcTracer::PointAt(float fraction) const {
    return arcTracerSpline->Evaluate(fraction).position;
}

Vector2 ArcTracer::ComputeNormal() const {
    // The chord turned a quarter to the left: up for an arc drawn to the right, down for one drawn
    // to the left. Callers that need a certain side must check which one they got.
    return Vector2(-Chord().y, Chord().x).Normalized();
}

float ArcTracer::GetArcDistance() const {
    return Chord().Length();
}

float ArcTracer::GetArcLength() const {
    return arcTracerSpline->Length();
}

Vector3 ArcTracer::GetPointAtDistance(float distance) const {
    // The spline's parameter doesn't grow evenly with the distance along a Bezier curve, so the
    // distance is converted first.
    return PointAt(arcTracerSpline->ParameterAtDistance(distance));
}

bool ArcTracer::IsStraightLine() const {
    // Tests for handles of zero length, as a flat shape has. Handles that lie along the chord
    // don't count, although they draw a straight line too.
    return handleA->GetHandlePosition() == Vector2() && handleB->GetHandlePosition() == Vector2();
}

// Compares the ends in both orders, as the arc may have been drawn from either. It doesn't look at
// whether the arc is visible.
bool ArcTracer::ActiveBetweenPoints(Vector2 a, Vector2 b) const {
    const auto runs = [&](Vector2 from, Vector2 to) {
        return Utils::ApproximatelyEquals(handleA->GetEndPoint(), from, 100.0f) &&
               Utils::ApproximatelyEquals(handleB->GetEndPoint(), to, 100.0f);
    };
    return runs(a, b) || runs(b, a);
}

Vector3 ArcTracer::ClosestPointOnLineTo(Vector3 pos, Vector3 restrictOrigin, float restrictRadius) const {
    constexpr float Step = 0.001f;  // as a fraction of the arc
    const float nearest = arcTracerSpline->Project({pos.XY(), BridgeTrace::PLACEMENT_Z});
    Vector3 point = PointAt(nearest);
    if (PosWithinRadiusOfOrigin(point, restrictOrigin, restrictRadius)) return point;
    // Search along the arc on both sides, as long as that doesn't lead further away from the circle.
    const float firstDistance = Distance(point.XY(), restrictOrigin.XY());
    // The side towards A is searched first. If neither side reaches the circle, the result is the
    // last point tried, so a caller that needs it inside must test it with
    // PosWithinRadiusOfOrigin.
    for (const float step : {-Step, Step}) {
        for (float fraction = nearest + step; fraction >= 0.0f && fraction <= 1.0f; fraction += step) {
            point = PointAt(fraction);
            if (Distance(point.XY(), restrictOrigin.XY()) > firstDistance) break;
            if (PosWithinRadiusOfOrigin(point, restrictOrigin, restrictRadius)) return point;
        }
    }
    return point;
}

bool ArcTracer::PosWithinRadiusOfOrigin(Vector3 pos, Vector3 origin, float radius) {
    const float distance = Distance(pos.XY(), origin.XY());
    // A point on the circle itself counts as inside, even if rounding puts it slightly beyond.
    // Depth is ignored.
    return distance < radius || engine::Approximately(distance, radius);
}

void ArcTracer::ShowHandles() {
    for (ArcTracerHandle* handle : Handles()) handle->SetHandleVisible(true);
}

void ArcTracer::HideHandles() {
    for (ArcTracerHandle* handle : Handles()) handle->SetHandleVisible(false);
}

bool ArcTracer::HandlesVisible() const {
    // One handle answers for both, because ShowHandles and HideHandles switch them together.
    return handleA->IsHandleEnabled();
}

void ArcTracer::BeginDragHandle(engine::PointerEvent& event) {
    // An event that something else has used doesn't start a drag.
    if (!std::exchange(event.isUsed, true)) dragging = true;
}

void ArcTracer::EndDragHandle(engine::PointerEvent& event) {
    if (!std::exchange(event.isUsed, true)) dragging = false;
}

bool ArcTracer::IsDraggingHandles() const {
    // The flag alone isn't enough: it can outlast the drag if the handles are hidden or the end
    // event was already used.
    return dragging && HandlesVisible() && engine::Input::IsMouseHeld(0);
}

void ArcTracer::HandleBeingMovedBy(Vector2 delta, ArcTracerHandle& handle) {
    // Taken before the handle moves, since moving it would tilt the axis between the two tips.
    const Vector2 axis = (handleB->GetHandlePositionWorld() - handleA->GetHandlePositionWorld()).Normalized();
    handle.MoveHandleBy(delta);
    // With level tips, a delta of (-1, -2) moves the dragged handle by (1, 2). The other gets (1,
    // -2) and so moves by (-1, 2), which keeps the arc symmetrical.
    if (mirrorHandles) (&handle == handleA ? handleB : handleA)->MoveHandleBy(Reflected(delta, axis));
    // Both are capped, as the mirrored move can make the other handle too long as well.
    for (ArcTracerHandle* each : Handles()) each->CapHandleLength();
    UpdateArcTracerLine();
}

void ArcTracer::SetArcLengthInfoBoxVisibility(bool visible) {
    ToolTip* box = LengthBox();
    if (!box) return;
    if (!visible) return box->DisableImmediate();
    box->Enable();
    box->ResetNoInputTimer();
    UpdateLengthBox();
}

void ArcTracer::UpdateLengthBox() {
    constexpr float Gap = 20.0f;  // canvas units from the arc to the box
    ToolTip* box = LengthBox();
    if (!box || !box->Object().IsActiveInTree()) return;
    // The text is only formatted again when the length has changed. The position below is renewed
    // on each call, because the camera may have moved.
    if (const float length = GetArcLength(); !engine::Approximately(length, m_LastShownArcLength)) {
        box->Set(Utils::FormatDistance(length));
        m_LastShownArcLength = length;
    }
    // On a phone's small screen, a box at the arc would hide what the player aims it at.
    if (engine::Device::IsPhone()) return MoveToCorner(*box);
    const Vector2 middle = Cameras::MainCamera()->WorldToScreen(PointAt(0.5f)).XY();
    const Vector2 offset = ComputeNormal() * Gap;
    // The box must be placed before the tests below, which look at where it is now.
    box->SetScreenPos(middle, offset.x, offset.y);
    // The box could cover the handles or the joints of a flat arc. Then it moves to the other side of the
    // arc.
    if (!handleA->IsCoveredBy(*box->m_RectTransform) && !handleB->IsCoveredBy(*box->m_RectTransform) &&
        !CoversJoint(*box->m_RectTransform))
        return;
    const Vector2 bulge = PointAt(0.5f).XY() - (handleA->GetEndPoint() + Chord() * 0.5f);
    // Only the sign of the product matters. For an arc that bulges upwards, the offset is (0, 20)
    // if drawn to the right and (0, -20) if drawn to the left. Both give (0, -40), below the arc.
    const Vector2 inwards = offset * (Dot(bulge, offset) > 0.0f ? -2.0f : 2.0f);
    box->SetScreenPos(middle, inwards.x, inwards.y);
}
