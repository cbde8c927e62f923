#include "engine/math/SplineCurve.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"

namespace engine {

FIELDS_OF(SplinePoint, position, normal, incoming, outgoing)
FIELDS_OF(SplineCurve, m_Kind, m_Points, m_IsClosed)

void ReadValue(SplinePoint& point, const Json& json, FieldReader& reader) {
    if (json.IsArray())
        ReadValue(point.position, json, reader);
    else
        ReadFields(SplinePoint::StaticType(), &point, json, reader);
}

// The part of the curve between two neighboring points, as a polynomial of u, which goes from 0 to 1 along
// the piece: a + b u + c u^2 + d u^3.
struct SplineCurve::Piece {
    Vector3 a, b, c, d;
    Vector3 normalFrom, normalTo;
    float u = 0.0f;

    Vector3 Position() const { return a + (b + (c + d * u) * u) * u; }
    Vector3 Tangent() const { return b + (c * 2.0f + d * (3.0f * u)) * u; }
};

int SplineCurve::PieceCount() const {
    return std::max(static_cast<int>(CornerCount()) - 1, 0);
}

SplineCurve::Piece SplineCurve::PieceAt(float t) const {
    if (m_Points.empty()) return {};
    const int last = PieceCount();
    const float along = Clamp01(t) * static_cast<float>(last);
    const int i = Clamp(ToInt(along), 0, std::max(last - 1, 0));
    const int count = static_cast<int>(m_Points.size());
    // On a closed curve, the neighbors of the first and the last point are on the other end of the list.
    const auto point = [&](int index) -> const SplinePoint& {
        return m_Points[static_cast<size_t>((index + count) % count)];
    };
    const auto at = [&](int index) { return point(index).position; };
    const int next = std::min(i + 1, last);
    const Vector3 q1 = at(i), q2 = at(next);
    // There is no further point beyond an open end, so the neighbor of the end point is mirrored there.
    const Vector3 q0 = i > 0 || m_IsClosed ? at(i - 1) : q1 + (q1 - q2);
    const Vector3 q3 = next < last || m_IsClosed ? at(next + 1) : q2 + (q2 - q1);

    Piece piece;
    piece.u = along - static_cast<float>(i);
    const SplinePoint& from = point(i);
    const SplinePoint& to = point(next);
    piece.normalFrom = from.normal;
    piece.normalTo = to.normal;
    switch (m_Kind) {
        case SplineKind::Hermite:
            piece.a = q1;
            piece.b = (q2 - q0) * 0.5f;
            piece.c = (2.0f * q0 - 5.0f * q1 + 4.0f * q2 - q3) * 0.5f;
            piece.d = (3.0f * q1 - q0 - 3.0f * q2 + q3) * 0.5f;
            break;
        case SplineKind::BSpline:
            piece.a = (q0 + 4.0f * q1 + q2) / 6.0f;
            piece.b = (q2 - q0) * 0.5f;
            piece.c = (q0 - 2.0f * q1 + q2) * 0.5f;
            piece.d = (3.0f * q1 - q0 - 3.0f * q2 + q3) / 6.0f;
            break;
        case SplineKind::Bezier: {
            const Vector3 h1 = q1 + from.outgoing, h2 = q2 + to.incoming;
            piece.a = q1;
            piece.b = (h1 - q1) * 3.0f;
            piece.c = (q1 - 2.0f * h1 + h2) * 3.0f;
            piece.d = 3.0f * h1 - q1 - 3.0f * h2 + q2;
            break;
        }
        case SplineKind::Linear:
            piece.a = q1;
            piece.b = q2 - q1;
            break;
    }
    return piece;
}

SplineSample SplineCurve::Evaluate(float t) const {
    const Piece piece = PieceAt(t);
    const Transform& transform = GetTransform();
    return {transform.PointToWorld(piece.Position()), transform.VectorToWorld(piece.Tangent()).Normalized(),
            transform.DirectionToWorld(Lerp(piece.normalFrom, piece.normalTo, piece.u).Normalized())};
}

Vector3 SplineCurve::WorldPosition(float t) const {
    return GetTransform().PointToWorld(PieceAt(t).Position());
}

// The number of straight lines that approximate the curve when its length is measured.
int SplineCurve::ChordCount() const {
    constexpr int PerPiece = 64;
    return PieceCount() * (m_Kind == SplineKind::Linear ? 1 : PerPiece);
}

float SplineCurve::Length() const {
    const int chords = ChordCount();
    float length = 0.0f;
    Vector3 from = WorldPosition(0.0f);
    for (int i = 1; i <= chords; i++) {
        const Vector3 to = WorldPosition(static_cast<float>(i) / static_cast<float>(chords));
        length += engine::Distance(from, to);
        from = to;
    }
    return length;
}

float SplineCurve::ParameterAtDistance(float distance) const {
    const int chords = ChordCount();
    if (chords == 0 || distance <= 0.0f) return 0.0f;
    Vector3 from = WorldPosition(0.0f);
    for (int i = 1; i <= chords; i++) {
        const Vector3 to = WorldPosition(static_cast<float>(i) / static_cast<float>(chords));
        const float chord = engine::Distance(from, to);
        if (distance < chord)
            return FindOnChord(static_cast<float>(i - 1) / static_cast<float>(chords),
                               static_cast<float>(i) / static_cast<float>(chords), distance);
        distance -= chord;
        from = to;
    }
    return 1.0f;
}

// Returns t between `low` and `high` at this distance from `low`. The distance isn't proportional to t, so
// the interval is halved until it is small enough.
float SplineCurve::FindOnChord(float low, float high, float distance) const {
    const Vector3 start = WorldPosition(low);
    for (int i = 0; i < 20; i++) {  // to a millionth of the interval
        const float middle = (low + high) / 2.0f;
        (engine::Distance(start, WorldPosition(middle)) <= distance ? low : high) = middle;
    }
    return low;
}

// Finds the closest of many samples, then tries ever smaller steps to both sides of it.
float SplineCurve::Project(Vector3 point) const {
    constexpr int PerPiece = 16;
    const int samples = std::max(PieceCount(), 1) * PerPiece;
    const float coarseStep = 1.0f / static_cast<float>(samples);
    const auto gap = [&](float t) { return (WorldPosition(t) - point).LengthSquared(); };
    float nearest = 0.0f, minGap = gap(0.0f);
    const auto tryAt = [&](float t) {
        t = Clamp01(t);
        const float found = gap(t);
        if (found >= minGap) return false;
        nearest = t;
        minGap = found;
        return true;
    };
    for (int i = 1; i <= samples; i++) tryAt(static_cast<float>(i) * coarseStep);
    for (float step = coarseStep * 0.5f; step > 1e-6f; step *= 0.5f)
        if (!tryAt(nearest - step)) tryAt(nearest + step);
    return nearest;
}

}  // namespace engine
