#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

// A Hermite curve passes through its points smoothly, a BSpline only near them. A Bezier curve is shaped by
// the handles of its points. Levels store these numbers, so the order must not change.
enum class SplineKind { Hermite, BSpline, Bezier, Linear };

// One of the points that define a curve.
struct SplinePoint {
    FIELDS(SplinePoint)
    Vector3 position;
    Vector3 normal{0.0f, 1.0f, 0.0f};
    // The handles of a Bezier curve, relative to `position`.
    Vector3 incoming{};
    Vector3 outgoing{};
};

// In content files, a point can be given by its position alone.
void ReadValue(SplinePoint& point, const Json& json, FieldReader& reader);

// A point of the curve, in world coordinates.
struct SplineSample {
    Vector3 position;
    Vector3 direction;  // of length 1
    Vector3 normal;
};

// A curve, defined by points in the object's local space. A position on the curve is given by t from 0 to 1,
// of which each piece between two points has an equal part, however long it is.
class SplineCurve : public Component {
  public:
    FIELDS(SplineCurve)
    SplineKind m_Kind = SplineKind::Hermite;
    std::vector<SplinePoint> m_Points;
    bool m_IsClosed = false;  // adds a piece from the last point back to the first

    // The points as corners of a line. On a closed curve, the first point comes again at the end.
    size_t CornerCount() const { return m_Points.size() + (m_IsClosed && !m_Points.empty() ? 1 : 0); }
    Vector3 Corner(size_t index) const { return m_Points[index % m_Points.size()].position; }

    // The following functions take and return world coordinates and lengths.
    SplineSample Evaluate(float t) const;
    float Project(Vector3 point) const;  // returns where the curve is nearest to `point`
    float Length() const;
    float ParameterAtDistance(float distance) const;  // `distance` is measured along the curve from its start

  private:
    struct Piece;
    Piece PieceAt(float t) const;
    Vector3 WorldPosition(float t) const;
    int PieceCount() const;
    int ChordCount() const;
    float FindOnChord(float low, float high, float distance) const;
};

}  // namespace engine
