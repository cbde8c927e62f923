/*
 * Builds a ramp's deck, legs, collider, outline and physics edges from one curve. RefreshMesh is
 * the centre: it copies the fields and handle positions to the curve, then rebuilds all that
 * depends on it except the outline and the physics. The curve is the middle line of the deck, so
 * the faces lie half a thickness to either side. The mesh settings, the outline, the rectangle
 * test and the physics use m_NumSegments, while bounds and leg heights use a fixed number of
 * samples.
 */
#include "level/ramps/Ramp.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "level/SandboxItem.h"
#include "level/objects/Platforms.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/Spline.h"
#include "level/ramps/SplineMesh.h"
#include "physics/math/UtilsGeometry.h"

using engine::SplineSample;
using engine::Vector2;
using engine::Vector3;

FIELDS_OF_DERIVED(Ramp, StiltedObject, m_SplineComputer, m_MeshRenderer, m_SplineMesh, m_BoxCollider,
                  m_Height)

namespace {

// The deck's bounds and heights come from 101 samples. SampleT returns their positions along the curve, from
// 0 to 1. The last one lies just before 1, because 0.01f is slightly less than 0.01.
constexpr int NumSamples = 101;
float SampleT(int index) {
    return static_cast<float>(index * static_cast<double>(0.01f));
}

}  // namespace

void Ramp::Created() {
    StiltedObject::Created();
    // Takes over the settings of the components. RefreshMesh writes these fields back, so without
    // this it would replace the settings with the fields' initial values.
    m_SplineType = m_SplineComputer->m_Kind;
    m_NumSegments = m_SplineMesh->m_NumSegments;
}

void Ramp::Update() {
    // While editing, the legs are drawn as outlines by UpdateStiltsOutline instead.
    m_PolesParent->SetActive(!IsEditing() && !m_HideLegs);
}

void Ramp::Destroyed() {
    Ramps::Unregister(this);
}

void Ramp::SetHeight(float height) {
    m_Height = engine::Clamp(height, Ramps::MIN_HEIGHT, SandboxItem::MAX_HEIGHT);
    RefreshMesh();
}

void Ramp::SetSplineType(engine::SplineKind kind) {
    // Changes the curve's kind but rebuilds nothing. RefreshMesh calls this method, so calling
    // RefreshMesh from here would never end.
    m_SplineType = m_SplineComputer->m_Kind = kind;
}

void Ramp::SetNumSegments(int count) {
    m_NumSegments = engine::Clamp(count, Ramps::MIN_NUM_SEGMENTS, MaxSegments);
    RefreshMesh();
}

int Ramp::SegmentsFor(float length) {
    // A length of 12.4 gives 25 segments, one of 3 is raised from 6 to 10, and one of 600 is cut
    // from 1200 to 1000.
    return engine::Clamp(engine::RoundToInt(2.0f * length), 10, MaxSegments);  // two for each metre
}

void Ramp::RecalulateNumSegments() {
    // Measures the curve as it was last synced with the handles. The mesh keeps its old segments
    // until RefreshMesh.
    m_NumSegments = SegmentsFor(m_SplineComputer->Length());
}

void Ramp::RefreshMesh() {
    // Kind and points have to reach the curve first, because the mesh, the legs and the collider
    // are all computed from it.
    SetSplineType(m_SplineType);
    SyncControlPoints();
    m_SplineMesh->m_NumSegments = m_NumSegments;
    m_MeshRenderer->m_Mesh = m_SplineMesh->Build(*m_SplineComputer);
    PositionPoles();
    RefreshCollider();
}

void Ramp::PositionPoles() {
    constexpr float IntoDeck = 0.05f;  // legs end below the curve, so that they don't stick out of a slope
    const SplineSample start = EvaluateSpline(0.0f), end = EvaluateSpline(1.0f);
    const float span = std::fabs(end.position.x - start.position.x);
    // All feet stand at this height, m_Height below the underside of the deck at its lowest point.
    const float base = CalulateLowestY() - m_Height - Ramps::THICKNESS / 2.0f;
    const auto place = [&](size_t index, float x, float top) {
        PlacePole(index, x, base, top - base);
        // A leg that is too short to be seen below the deck only loses its renderer. It stays
        // active, so GetNumMiddlePoles still counts it.
        m_Poles[index]->Get<engine::MeshRenderer>()->SetEnabled(top - base >= Ramps::THICKNESS / 2.0f);
    };
    // Has to run before the first `place`, which needs the poles to exist. The limit keeps a very
    // wide ramp from creating ever more poles.
    UsePolesFor(std::min(span, GameSettings::WorldWidth()));
    // The outer legs stand a millimetre inwards, or their faces would flicker with the ends of the deck.
    place(0, start.position.x + PoleThickness / 2.0f * start.normal.y + 0.001f,
          start.position.y - IntoDeck * start.normal.x);
    place(1, end.position.x - PoleThickness / 2.0f * end.normal.y - 0.001f,
          end.position.y - IntoDeck * end.normal.x);
    const int between = GetNumMiddlePoles();
    for (int i = 1; i <= between; i++) {
        // Spaces the middle legs evenly: with a span of 12 and two of them, they stand 4 and 8 to
        // the right of the start. This relies on the curve running from left to right.
        const float x = start.position.x + static_cast<float>(i) * span / static_cast<float>(between + 1);
        place(static_cast<size_t>(i) + 1, x, GetSplineY(x) - IntoDeck);
    }
}

void Ramp::RefreshCollider() {
    m_Bounds = ComputeDeckBounds();
    // The bounds enclose only the middle line, which has no height on a flat ramp, so they need a
    // margin.
    m_Bounds.Expand(0.15f);
    m_BoxCollider->m_Center = m_Bounds.center - GetTransform().Position();
    m_BoxCollider->m_Size = m_Bounds.Size();
}

engine::Box Ramp::ComputeDeckBounds() const {
    // Starts at a point of the curve, so that the world's origin doesn't get into the bounds.
    engine::Box bounds{EvaluateSpline(0.0f).position, {}};
    for (int i = 0; i < NumSamples; i++) bounds.Include(EvaluateSpline(SampleT(i)).position);
    return bounds;
}

SplineSample Ramp::EvaluateSpline(float t) const {
    SplineSample sample = m_SplineComputer->Evaluate(t);
    const Vector3 along = sample.direction;
    // The direction (1, 0) gives (0, -1). The sign turns the result round where the curve runs to
    // the left, so (-1, 0) gives (0, -1) too.
    sample.normal = Vector3(along.y, -along.x).Normalized() * engine::Sign(along.x);
    return sample;
}

SplineSample Ramp::SampleAtCorner(int index) const {
    const float step = 1.0f / static_cast<float>(m_NumSegments);
    // The last corner uses exactly 1, so rounding in `step` can't leave a gap at the end of the
    // deck.
    return EvaluateSpline(index < m_NumSegments ? step * static_cast<float>(index) : 1.0f);
}

float Ramp::GetSplineY(float x) const {
    float before = EvaluateSpline(0.0f).position.y;
    for (int i = 0; i < NumSamples; i++) {
        const Vector3 point = EvaluateSpline(SampleT(i)).position;
        // Takes the mean of the two samples around `x`: heights of 2.0 and 2.2 give 2.1 wherever
        // `x` lies between them. An `x` left of the start gives the height of the start, one
        // beyond the end that of the end.
        if (point.x >= x) return (before + point.y) / 2.0f;
        before = point.y;
    }
    return EvaluateSpline(1.0f).position.y;
}

float Ramp::CalulateLowestY() const {
    return ComputeDeckBounds().Min().y;
}

bool Ramp::PointOnRampSurface(Vector3 point) const {
    // The distance is measured from the middle line, so points up to half a thickness outside the
    // deck count as well.
    return Distance(EvaluateSpline(m_SplineComputer->Project(point)).position, point) < Ramps::THICKNESS;
}

bool Ramp::OverlapsRect(const engine::Rect& rect) const {
    for (int i = 1; i <= m_NumSegments; i++)
        if (Utils::LineIntersectsRect(SampleAtCorner(i - 1).position.XY(), SampleAtCorner(i).position.XY(),
                                      rect))
            return true;
    return false;
}

std::vector<Vector2> Ramp::GetLinePoints() const {
    std::vector<Vector2> points;
    for (int i = 0; i <= m_NumSegments; i++) points.push_back(SampleAtCorner(i).position.XY());
    return points;
}

void Ramp::UpdateOutline() {
    UpdateDeckOutline();
    // Clears all stilt outlines first, because the next step draws only those of legs now in use
    // and visible.
    DisableStiltOutline();
    if (IsEditing() && !m_HideLegs) UpdateStiltsOutline();
    m_MeshRenderer->SetEnabled(IsBuilding());
}

// The outline runs along the underside of the deck and back along its top.
void Ramp::UpdateDeckOutline() {
    const auto corners = static_cast<size_t>(m_NumSegments) + 1;
    m_OutlinePoints.resize(2 * corners + 1);
    for (size_t i = 0; i < corners; i++) {
        const SplineSample sample = SampleAtCorner(static_cast<int>(i));
        const Vector3 down = sample.normal * (Ramps::THICKNESS / 2.0f);
        m_OutlinePoints[i] = sample.position + down;
        // The top is filled in from the back. With 3 corners, points 0 to 2 are the underside, 5
        // to 3 the top, and point 6 repeats point 0 to close the line.
        m_OutlinePoints[2 * corners - 1 - i] = sample.position - down;
    }
    m_OutlinePoints.back() = m_OutlinePoints.front();
    m_SandboxItem->UpdateOutlinePoints(DeckOutline(), m_OutlinePoints);
    DashWhileBuilding(DeckOutline());
}

void Ramp::UpdateStiltsOutline() {
    constexpr float Half = Platforms::THICKNESS / 2.0f;
    const float bottom = m_FlippedVertical ? Half : 0.0f;
    // Stopping at the first inactive pole is enough, because SetActiveCount keeps those in use at
    // the front.
    for (size_t i = 0; i < m_Poles.size() && m_Poles[i]->IsActive(); i++)
        if (m_Poles[i]->Get<engine::MeshRenderer>()->IsEnabled())
            UpdateStiltOutline(i, bottom, bottom + m_Poles[i]->transform.LocalScale().y - Half,
                               OpenSide::None);
}

void Ramp::DisableOutline() {
    m_MeshRenderer->SetEnabled(true);
    m_SandboxItem->DisableOutline();
}

void Ramp::AddToSimulation() const {
    KeloPhysics::Node* before = Spline::AddPhysicsNode(SampleAtCorner(0).position);
    for (int i = 1; i <= m_NumSegments; i++) {
        KeloPhysics::Node* node = Spline::AddPhysicsNode(SampleAtCorner(i).position);
        Spline::AddPhysicsEdge(before, node);
        // Neighbouring edges share a node, which joins the segments into one unbroken road.
        before = node;
    }
}
