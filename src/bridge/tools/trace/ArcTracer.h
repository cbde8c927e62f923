#pragma once

#include <array>

#include "bridge/tools/trace/ArcShape.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

class ArcTracerHandle;
namespace engine {
class Line;
struct PointerEvent;
class SplineCurve;
}  // namespace engine

// The arc of the trace tool (BridgeTrace): a cubic Bezier curve from A to B, with a handle at each end that
// bends it.
class ArcTracer : public engine::Component {
    FIELDS(ArcTracer)
    static constexpr float MIN_ARC_DISTANCE = 0.5f;
    static constexpr float TRACE_LINE_WIDTH = 3.0f;  // pixels, at a camera size of 10

    engine::Ref<engine::SplineCurve> arcTracerSpline;     // its object is active while the arc is visible
    engine::Ref<engine::SceneObject> m_HandleNotVisible;  // always at the centre of the screen
    engine::Ref<ArcTracerHandle> handleA;
    engine::Ref<ArcTracerHandle> handleB;
    bool mirrorHandles = true;
    bool dragging = false;
    ArcShape m_ArcShape = ArcShape::CURVED;
    float m_LastShownArcLength = 0.0f;  // the length box shows this
    engine::Ref<engine::Line> m_ArcLine;

    void Update() override;
    void OnLayoutLoaded();

    void StartDrawingFrom(engine::Vector2 point);
    void ContinueDrawingTo(engine::Vector2 point);
    bool Finish();  // returns false and clears the arc if its ends are too close together
    void Clear();
    bool IsTracerVisible() const;

    void SetShape(ArcShape shape);
    void SetShapeSilent(ArcShape shape) { m_ArcShape = shape; }
    // CalculateHandlePositions points both handles at a position beside the middle between A and B. That
    // position is GetDefaultSag times the distance from A to B away from the middle, and the handles reach
    // GetDefaultTension of the distance.
    float GetDefaultSag() const;
    float GetDefaultTension() const;
    void CalculateHandlePositions();
    void Flip();
    void TraceNodes();
    void UpdateArcTracerLine();

    engine::Vector2 ComputeNormal() const;
    float GetArcDistance() const;  // in a straight line from A to B
    float GetArcLength() const;
    engine::Vector3 GetPointAtDistance(float distance) const;  // along the curve
    bool IsStraightLine() const;
    bool ActiveBetweenPoints(engine::Vector2 a, engine::Vector2 b) const;
    // The point of the arc that is nearest to `pos`. If it lies outside the given circle, the nearest point
    // along the arc that lies inside.
    engine::Vector3 ClosestPointOnLineTo(engine::Vector3 pos, engine::Vector3 restrictOrigin,
                                         float restrictRadius) const;
    static bool PosWithinRadiusOfOrigin(engine::Vector3 pos, engine::Vector3 origin, float radius);

    void ShowHandles();
    void HideHandles();
    bool HandlesVisible() const;
    void LockTangents() { mirrorHandles = true; }
    void UnLockTangents() { mirrorHandles = false; }
    bool TangentsLocked() const { return mirrorHandles; }
    void BeginDragHandle(engine::PointerEvent& event);
    void EndDragHandle(engine::PointerEvent& event);
    void HandleBeingMovedBy(engine::Vector2 delta, ArcTracerHandle& handle);
    bool IsDraggingHandles() const;
    void ResetDraggingHandles() { dragging = false; }
    void SetArcLengthInfoBoxVisibility(bool visible);

  private:
    std::array<ArcTracerHandle*, 2> Handles() const { return {handleA, handleB}; }
    engine::Vector2 Chord() const;
    engine::Vector3 PointAt(float fraction) const;  // from 0 at A to 1 at B
    void UpdateABDistance();
    void UpdateLengthBox();
};
