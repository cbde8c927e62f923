#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

enum class SplineKind { Hermite, BSpline, Bezier, Linear };  // levels store the numbers

struct SplinePoint {
    FIELDS(SplinePoint)
    Vector3 position;
    Vector3 normal{0.0f, 1.0f, 0.0f};
    // The handles of a Bezier curve, seen from the point.
    Vector3 incoming{};
    Vector3 outgoing{};
};

// In content a point may be its position alone.
void ReadValue(SplinePoint& point, const Json& json, FieldReader& reader);

struct SplineSample {
    Vector3 position;
    Vector3 direction;  // of length 1
    Vector3 normal;
};

// A curve through or along points in the object's own space. The place on it goes from 0 to 1, and every
// piece between two points takes an equal share of that, however long it is.
class SplineCurve : public Component {
  public:
    FIELDS(SplineCurve)
    SplineKind m_Kind = SplineKind::Hermite;
    std::vector<SplinePoint> m_Points;
    bool m_IsClosed = false;  // a last piece leads back to the first point

    // Its points as a line to draw: a closed one ends with the first again.
    size_t CornerCount() const { return m_Points.size() + (m_IsClosed && !m_Points.empty() ? 1 : 0); }
    Vector3 Corner(size_t number) const { return m_Points[number % m_Points.size()].position; }

    // All of it in the world.
    SplineSample Evaluate(float place) const;
    float Project(Vector3 point) const;  // the nearest place
    float Length() const;
    float PlaceAtDistance(float distance) const;  // along the curve from its start

  private:
    struct Piece;
    Piece PieceAt(float place) const;
    Vector3 WorldPosition(float place) const;
    int PieceCount() const;
    int ChordCount() const;
    float PlaceOnChord(float low, float high, float distance) const;
};

}  // namespace engine
