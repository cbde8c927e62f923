#pragma once

#include "engine/math/Box.h"
#include "engine/math/Rect.h"
#include "engine/math/SplineCurve.h"
#include "level/objects/StiltedObject.h"

class SplineControlPoint;
class SplineMesh;
namespace engine {
class BoxCollider;
class MeshRenderer;
}  // namespace engine

// A curved deck on legs, which vehicles drive on. All legs end at the same height. Call RefreshMesh after
// changing a field or moving a control point.
class Ramp : public StiltedObject {
    FIELDS(Ramp)
    static constexpr int MaxSegments = 1000;

    engine::Ref<engine::SplineCurve> m_SplineComputer;
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<SplineMesh> m_SplineMesh;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    float m_Height = 0.0f;  // length of the legs below the lowest point of the deck
    bool m_FlippedVertical = false;
    bool m_FlippedHorizontal = false;
    bool m_HideLegs = false;
    bool m_Solid = false;  // saved with the level, but has no effect
    int m_NumSegments = 0;
    engine::SplineKind m_SplineType{};
    std::vector<engine::Ref<SplineControlPoint>> m_ControlPoints;  // child objects, from left to right
    engine::Box m_Bounds;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    // Control points, in RampControlPoints.cpp. Their positions are relative to the ramp's. The curve and the
    // editor's handles (m_ControlPoints) both store them. SetControlPoints changes both,
    // SetSplineComputerControlPoints only the curve, SetRampControlPoints only the handles.
    std::vector<engine::Vector2> GetControlPointPositions() const;
    void SetControlPoints(const std::vector<engine::Vector2>& points);
    void SetSplineComputerControlPoints(const std::vector<engine::Vector2>& points);
    void SetRampControlPoints(const std::vector<engine::Vector2>& points);
    void SyncControlPoints();  // copies the handles' positions to the curve
    void ActivateControlPoints();
    void DeActivateControlPoints();
    void FlipHorizontal();    // the caller has to set m_FlippedHorizontal
    void FlipVertical();      // the caller has to set m_FlippedVertical
    void SetPivotToCenter();  // moves the ramp's origin to the middle of the deck, which stays in its place
    Ramp* Duplicate(engine::Vector3 offset) const;

    void SetHeight(float height);
    void SetSplineType(engine::SplineKind kind);
    void SetNumSegments(int count);  // until RecalulateNumSegments is called
    static int SegmentsFor(float length);
    void RecalulateNumSegments();
    void RefreshMesh();
    void PositionPoles();
    void RefreshCollider();

    engine::SplineSample EvaluateSpline(float t) const;  // the normal points down, out of the deck
    float GetSplineY(float x) const;  // height of the deck at `x`, both in world coordinates
    float CalulateLowestY() const;    // of the deck, in world coordinates
    bool PointOnRampSurface(engine::Vector3 point) const;
    bool OverlapsRect(const engine::Rect& rect) const;
    std::vector<engine::Vector2> GetLinePoints() const;  // the ends of all segments, in world coordinates

    void UpdateOutline();
    void DisableOutline();
    void AddToSimulation() const;

  private:
    engine::SplineSample SampleAtCorner(int index) const;
    engine::Box ComputeDeckBounds() const;
    void UpdateDeckOutline();
    void UpdateStiltsOutline();

    std::vector<engine::Vector3> m_OutlinePoints;
};
