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

// A curved deck on legs, whose feet are all at the same height. Call RefreshMesh after a change of a field or
// a move of a handle.
class Ramp : public StiltedObject {
    FIELDS(Ramp)
    static constexpr int MostSegments = 1000;

    engine::Ref<engine::SplineCurve> m_SplineComputer;
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<SplineMesh> m_SplineMesh;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    float m_Height = 0.0f;  // of the legs, below the lowest point of the deck
    bool m_FlippedVertical = false;
    bool m_FlippedHorizontal = false;
    bool m_HideLegs = false;
    bool m_Solid = false;  // not used by the game, but kept in files
    int m_NumSegments = 0;
    engine::SplineKind m_SplineType{};
    std::vector<engine::Ref<SplineControlPoint>> m_ControlPoints;  // child objects, from left to right
    engine::Box m_Bounds;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    // All points of the curve are relative to the ramp's position.
    std::vector<engine::Vector2> GetControlPointPositions() const;
    void SetControlPoints(const std::vector<engine::Vector2>& points);
    void SetSplineComputerControlPoints(const std::vector<engine::Vector2>& points);
    void SetRampControlPoints(const std::vector<engine::Vector2>& points);
    void SyncControlPoints();  // sets the curve to the positions of the handles
    void ActivateControlPoints();
    void DeActivateControlPoints();
    // FlipHorizontal and FlipVertical change the curve. The caller sets the flags m_FlippedHorizontal and
    // m_FlippedVertical.
    void FlipHorizontal();
    void FlipVertical();
    void SetPivotToCenter();
    Ramp* Duplicate(engine::Vector3 offset) const;

    void SetHeight(float height);
    void SetSplineType(engine::SplineKind kind);
    void SetNumSegments(int count);  // valid until RecalulateNumSegments is called
    static int SegmentsFor(float length);
    void RecalulateNumSegments();
    void RefreshMesh();
    void PositionPoles();
    void RefreshCollider();

    // The sample's normal points to the underside of the deck.
    engine::SplineSample EvaluateSpline(float t) const;
    float GetSplineY(float x) const;
    float CalulateLowestY() const;
    bool PointOnRampSurface(engine::Vector3 point) const;
    bool OverlapsRect(const engine::Rect& rect) const;
    std::vector<engine::Vector2> GetLinePoints() const;  // the points between the segments, in world space

    void UpdateOutline();
    void DisableOutline();
    void AddToSimulation() const;

  private:
    engine::SplineSample SampleAtCorner(int number) const;
    engine::Box MeasureDeck() const;
    void UpdateDeckOutline();
    void UpdateStiltsOutline();

    std::vector<engine::Vector3> m_OutlinePoints;
};
