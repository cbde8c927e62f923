/*
 * Connects one end of the arc to its point in the tracer's spline, and turns drags of the handle
 * into changes of that point's tangent. The spline holds the real position and tangent, while the
 * sprite and the line only follow them. A drag goes from MoveHandleEvent to
 * ArcTracer::HandleBeingMovedBy, which calls MoveHandleBy here, on the other handle too if they
 * are mirrored, and then caps both. Created must have found the tracer before the other methods
 * that reach the spline are used.
 */
#include "bridge/tools/trace/ArcTracerHandle.h"

#include <algorithm>
#include <utility>

#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/utils/UtilsScene.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

FIELDS_OF(ArcTracerHandle, handleSprite, handleLine, handleIn)

void ArcTracerHandle::Created() {
    arcTracer = Object().GetInParents<ArcTracer>();
    if (!arcTracer) return engine::LogError("ArcTracer component missing from parent");
    // ControlPoint uses the indices 0 and 1 without a check, so it relies on this.
    if (!arcTracer->arcTracerSpline || arcTracer->arcTracerSpline->m_Points.size() != 2)
        return engine::LogError("Spline control point missing for " + Object().name);
    // Moves the handle to where it already is, to bring the sprite and the line in step with the
    // spline's tangent.
    MoveHandleTo(GetHandlePosition(), false);
}

engine::SplinePoint& ArcTracerHandle::ControlPoint() const {
    return arcTracer->arcTracerSpline->m_Points[handleIn ? 1 : 0];
}

Vector3& ArcTracerHandle::Tangent() const {
    // The curve between the two points is bent by the tangent that leaves A and the one that
    // arrives at B.
    return handleIn ? ControlPoint().incoming : ControlPoint().outgoing;
}

Vector2 ArcTracerHandle::GetEndPoint() const {
    return ControlPoint().position.XY();
}

// The tangent is relative to the end, so the handle moves along and keeps its direction and
// length.
void ArcTracerHandle::SetEndPoint(Vector2 point) {
    ControlPoint().position = {point, BridgeTrace::PLACEMENT_Z};
    GetTransform().SetPosition(ControlPoint().position);
}

Vector2 ArcTracerHandle::GetHandlePosition() const {
    return Tangent().XY();
}

void ArcTracerHandle::MoveHandleTo(Vector2 pos, bool worldPos) {
    // Changes the spline but not the drawn arc. The caller has to call
    // ArcTracer::UpdateArcTracerLine.
    Tangent() = worldPos ? pos - GetEndPoint() : pos;
    handleSprite->transform.SetLocalPosition(Tangent());
    UpdateLine();
}

Vector2 ArcTracerHandle::MoveHandleBy(Vector2 delta) {
    MoveHandleTo(GetHandlePosition() - delta, false);
    return delta;
}

void ArcTracerHandle::CapHandleLength() {
    // With 10 from A to B, a handle at (6, 8) has length 10 and is cut to (3, 4). SetABDistance
    // must come first, as a distance of 0 would shrink the handle to nothing.
    const float maxLength = abDistance * 0.5f;
    if (GetHandlePosition().Length() > maxLength)
        MoveHandleTo(GetHandlePosition().Normalized() * maxLength, false);
}

void ArcTracerHandle::DragStarted(engine::PointerEvent& event) {
    arcTracer->BeginDragHandle(event);
}

void ArcTracerHandle::DragEnded(engine::PointerEvent& event) {
    event.isUsed = false;  // Dragged has marked the event as used in the same frame
    arcTracer->EndDragHandle(event);
}

void ArcTracerHandle::MoveHandleEvent(engine::PointerEvent& event) {
    if (std::exchange(event.isUsed, true)) return;
    const Vector2 pointer = Utils::GetWorldPointFromScreenPos(event.position).XY();
    // With the handle at (4, 3) and the pointer at (5, 5), the delta is (-1, -2). Subtracting it
    // puts the handle at the pointer, unless the cap then shortens it.
    arcTracer->HandleBeingMovedBy(GetHandlePositionWorld() - pointer, *this);
}

void ArcTracerHandle::SetHandleVisible(bool visible) {
    handleSprite->SetActive(visible);
    handleLine->SetEnabled(visible);
}

bool ArcTracerHandle::IsHandleEnabled() const {
    return handleLine->IsEnabled();
}

bool ArcTracerHandle::IsCoveredBy(const engine::Element& element) const {
    return IsHandleEnabled() && Utils::RectOverlaps(*handleSprite->Get<engine::Element>(), element);
}

void ArcTracerHandle::UpdateLine() {
    constexpr float Gap = 0.3f;  // metres between the line and the middle of the handle
    const Vector2 handle = GetHandlePosition();
    // The points start at the end of the arc. A handle of length 2 gets a line of 1.7, and one
    // shorter than the gap gets a line of no length.
    handleLine->m_Points = {{}, handle.Normalized() * std::max(handle.Length() - Gap, 0.0f)};
}
