#include "physics/math/shapes/ConvexDecomposer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

#include "physics/math/shapes/TriangulatorBridges.h"

namespace Kelo::Physics::ConvexDecomposer {

using Math::Vec2;

namespace {

constexpr int MaxPartitions = 100;
constexpr float RoundingMargin = TriangulatorBridges::ROUNDING_MARGIN;
constexpr float Tiny = std::numeric_limits<float>::denorm_min();

// Twice the signed area of a triangle, positive when it turns counter-clockwise.
float Area(Vec2 a, Vec2 b, Vec2 c) {
    return a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y);
}
bool Left(Vec2 a, Vec2 b, Vec2 c) {
    return Area(a, b, c) > 0.0f;
}
bool LeftOn(Vec2 a, Vec2 b, Vec2 c) {
    return Area(a, b, c) >= 0.0f;
}
bool Right(Vec2 a, Vec2 b, Vec2 c) {
    return Area(a, b, c) < 0.0f;
}
bool RightOn(Vec2 a, Vec2 b, Vec2 c) {
    return Area(a, b, c) <= 0.0f;
}

// Where two endless lines cross; parallel ones give the origin.
Vec2 CrossingOfLines(Vec2 p1, Vec2 p2, Vec2 q1, Vec2 q2) {
    const float a1 = p2.y - p1.y, b1 = p1.x - p2.x, c1 = a1 * p1.x + b1 * p1.y;
    const float a2 = q2.y - q1.y, b2 = q1.x - q2.x, c2 = a2 * q1.x + b2 * q1.y;
    const float det = a1 * b2 - a2 * b1;
    if (std::fabs(det) <= Tiny) return Vec2::zero;
    return {(b2 * c1 - b1 * c2) / det, (a1 * c2 - a2 * c1) / det};
}

bool AreApart(float a0, float a1, float b0, float b1) {
    return std::max(a0, a1) < std::min(b0, b1) || std::max(b0, b1) < std::min(a0, a1);
}

// Segments that only touch or share an end do not cross.
bool DoSegmentsCross(Vec2 a0, Vec2 a1, Vec2 b0, Vec2 b1) {
    if (a0 == b0 || a0 == b1 || a1 == b0 || a1 == b1) return false;
    if (AreApart(a0.x, a1.x, b0.x, b1.x) || AreApart(a0.y, a1.y, b0.y, b1.y)) return false;
    const float denominator = (a1.x - a0.x) * (b1.y - b0.y) - (a1.y - a0.y) * (b1.x - b0.x);
    if (std::fabs(denominator) < Tiny) return false;
    const float ua = ((b1.x - b0.x) * (a0.y - b0.y) - (b1.y - b0.y) * (a0.x - b0.x)) / denominator;
    const float ub = ((a1.x - a0.x) * (a0.y - b0.y) - (a1.y - a0.y) * (a0.x - b0.x)) / denominator;
    return ua > 0.0f && ua < 1.0f && ub > 0.0f && ub < 1.0f;
}

// An outline whose indices wrap around, from -1 to before twice the count.
class Outline {
  public:
    explicit Outline(const Vertices& vertices)
        : m_Vertices(vertices), m_Count(static_cast<int>(vertices.size())) {}

    int Count() const { return m_Count; }
    Vec2 At(int i) const { return m_Vertices[i < 0 ? i + m_Count : i < m_Count ? i : i - m_Count]; }
    bool IsReflex(int i) const { return Right(At(i - 1), At(i), At(i + 1)); }

    // From one vertex to another, both included.
    Vertices Copy(int from, int to) const {
        if (to < from) to += m_Count;
        Vertices part;
        part.reserve(to - from + 2);
        for (int i = from; i <= to; ++i) part.push_back(At(i));
        return part;
    }

    bool CanSee(int i, int j) const {
        if (!IsInFrontOfCorner(i, At(j)) || !IsInFrontOfCorner(j, At(i))) return false;
        for (int k = 0; k < m_Count; ++k) {
            const int next = (k + 1) % m_Count;
            if (k == i || k == j || next == i || next == j) continue;
            if (DoSegmentsCross(At(i), At(j), At(k), At(next))) return false;
        }
        return true;
    }

  private:
    bool IsInFrontOfCorner(int i, Vec2 point) const {
        if (IsReflex(i)) return !LeftOn(At(i), At(i - 1), point) || !RightOn(At(i), At(i + 1), point);
        return !RightOn(At(i), At(i + 1), point) && !LeftOn(At(i), At(i - 1), point);
    }

    const Vertices& m_Vertices;
    const int m_Count;
};

struct Hit {
    float distance = std::numeric_limits<float>::max();
    Vec2 point;
    int index = 0;

    void UpdateIfCloser(Vec2 corner, Vec2 candidate, int candidateIndex) {
        const float candidateDistance = DistanceSqr(corner, candidate);
        if (candidateDistance < distance) *this = {candidateDistance, candidate, candidateIndex};
    }
};

// Extends both sides of a reflex corner through the corner, and returns where each first hits the outline.
std::pair<Hit, Hit> ExtendSides(const Outline& outline, int i) {
    const Vec2 before = outline.At(i - 1), corner = outline.At(i), after = outline.At(i + 1);
    Hit lower, upper;
    for (int k = 0; k < outline.Count(); ++k) {
        const Vec2 previous = outline.At(k - 1), vertex = outline.At(k), next = outline.At(k + 1);
        if (Left(before, corner, vertex) && RightOn(before, corner, previous)) {
            const Vec2 p = CrossingOfLines(before, corner, vertex, previous);
            if (Right(after, corner, p)) lower.UpdateIfCloser(corner, p, k);
        }
        if (Left(after, corner, next) && RightOn(after, corner, vertex)) {
            const Vec2 p = CrossingOfLines(after, corner, vertex, next);
            if (Left(before, corner, p)) upper.UpdateIfCloser(corner, p, k);
        }
    }
    return {lower, upper};
}

// Chooses the visible corner with the best score: nearer corners are better, reflex corners are better than
// others, and best are reflex corners that the cut makes convex.
int BestCornerToCutTo(const Outline& outline, int i, int lower, int upper) {
    if (upper < lower) upper += outline.Count();
    int best = lower;
    double bestScore = 0.0;
    for (int wrapped = lower; wrapped <= upper; ++wrapped) {
        const int j = wrapped % outline.Count();
        if (!outline.CanSee(i, j)) continue;
        const Vec2 from = outline.At(i), to = outline.At(j);
        double score = 1.0f / (DistanceSqr(from, to) + 1.0f);
        if (!outline.IsReflex(j))
            score += 1.0;
        else
            score += RightOn(outline.At(j - 1), to, from) && LeftOn(outline.At(j + 1), to, from) ? 3.0 : 2.0;
        if (!(score > bestScore)) continue;
        best = j;
        bestScore = score;
    }
    return best;
}

std::pair<Vertices, Vertices> CutAtReflexCorner(const Outline& outline, int i) {
    const auto [lower, upper] = ExtendSides(outline, i);
    if (lower.index == (upper.index + 1) % outline.Count()) {
        // No corner lies between the two hits: the cut ends in the middle of that side.
        const Vec2 middle = (lower.point + upper.point) / 2.0f;
        std::pair halves(outline.Copy(i, upper.index), outline.Copy(lower.index, i));
        halves.first.push_back(middle);
        halves.second.push_back(middle);
        return halves;
    }
    const int best = BestCornerToCutTo(outline, i, lower.index, upper.index);
    return {outline.Copy(i, best), outline.Copy(best, i)};
}

void Partition(Vertices vertices, int& partitions, std::vector<Vertices>& pieces) {
    if (++partitions > MaxPartitions || vertices.empty()) return;
    ForceCounterClockWise(vertices);
    const Outline outline(vertices);
    int reflex = 0;
    while (reflex < outline.Count() && !outline.IsReflex(reflex)) ++reflex;
    if (reflex == outline.Count()) {
        pieces.push_back(std::move(vertices));
        return;
    }
    auto [first, second] = CutAtReflexCorner(outline, reflex);
    Partition(std::move(first), partitions, pieces);
    Partition(std::move(second), partitions, pieces);
}

// The area of an outline, summed up from its first corner, so that the result is as exact far from the origin
// as near it.
float AreaOf(const Vertices& outline) {
    float doubleArea = 0.0f;
    for (size_t i = 2; i < outline.size(); ++i)
        doubleArea += Cross(outline[i - 1] - outline[0], outline[i] - outline[0]);
    return std::fabs(doubleArea) / 2.0f;
}

// Whether the pieces make up the whole outline, judged by their areas.
bool AreComplete(const std::vector<Vertices>& pieces, const Vertices& outline) {
    float sum = 0.0f;
    for (const Vertices& piece : pieces) sum += AreaOf(piece);
    const float whole = AreaOf(outline);
    return std::fabs(sum - whole) <= 1e-4f * whole;
}

// Whether all corners of a piece lie on one line. Such a piece has no side at its ends, so nothing would
// separate it from shapes that lie farther along that line.
bool IsFlat(const Vertices& piece) {
    float length = 0.0f;
    for (const Vec2 vertex : piece) length = std::max(length, Distance(piece[0], vertex));
    return AreaOf(piece) <= 0.5f * RoundingMargin * length;
}

bool IsConvex(const Vertices& piece) {
    const Outline outline(piece);
    for (int i = 0; i < outline.Count(); ++i) {
        const Vec2 before = outline.At(i - 1), corner = outline.At(i), after = outline.At(i + 1);
        if (Cross(corner - before, after - before) < -RoundingMargin * Distance(before, after)) return false;
    }
    return true;
}

// Adds a triangle to a piece with which it shares a side, if the piece stays convex.
bool TryJoin(Vertices& piece, const Outline& triangle) {
    for (size_t i = 0; i < piece.size(); ++i) {
        for (int k = 0; k < 3; ++k) {
            if (piece[i] != triangle.At(k) || piece[(i + 1) % piece.size()] != triangle.At(k - 1)) continue;
            Vertices joined = piece;
            joined.insert(joined.begin() + i + 1, triangle.At(k + 1));
            if (!IsConvex(joined)) return false;
            piece = std::move(joined);
            return true;
        }
    }
    return false;
}

// Cuts the outline into triangles and joins these where the result stays convex. The triangulator returns the
// last triangle that it cut off first, so each triangle borders on an earlier one.
std::vector<Vertices> PartitionByTriangles(const Vertices& outline) {
    std::vector<engine::Vector2> points;
    for (const Vec2 vertex : outline) points.emplace_back(vertex.x - outline[0].x, vertex.y - outline[0].y);
    const std::vector<int> corners = TriangulatorBridges(points).Triangulate();
    std::vector<Vertices> pieces;
    for (size_t i = 0; i < corners.size(); i += 3) {
        const Vertices triangle = {outline[corners[i + 2]], outline[corners[i + 1]], outline[corners[i]]};
        const auto joins = [&](Vertices& piece) { return TryJoin(piece, Outline(triangle)); };
        if (std::ranges::none_of(pieces, joins)) pieces.push_back(triangle);
    }
    return pieces;
}

std::vector<Vertices> PartitionOrTriangulate(const Vertices& vertices) {
    std::vector<Vertices> pieces;
    int partitions = 0;
    Partition(vertices, partitions, pieces);
    if (AreComplete(pieces, vertices) && std::ranges::none_of(pieces, IsFlat)) return pieces;
    // Where corners lie on one line, rounding decides which of them are reflex or in sight, and a cut may
    // leave the outline or repeat itself until the partitions run out. Triangles give more pieces, but don't
    // go astray.
    std::vector<Vertices> joined = PartitionByTriangles(vertices);
    return AreComplete(joined, vertices) ? joined : pieces;
}

}  // namespace

std::vector<Vertices> ConvexPartition(Vertices vertices) {
    // Opening a level cuts the same outlines several times.
    struct CachedPartition {
        Vertices outline;
        std::vector<Vertices> pieces;
    };
    static std::array<CachedPartition, 64> cache;
    static size_t next = 0;
    if (vertices.empty()) return {};
    const auto isSame = [&](const CachedPartition& other) {  // to the last bit
        return other.outline.size() == vertices.size() &&
               std::memcmp(other.outline.data(), vertices.data(), vertices.size() * sizeof(vertices[0])) == 0;
    };
    if (const auto found = std::ranges::find_if(cache, isSame); found != cache.end()) return found->pieces;
    CachedPartition& latest = cache[next++ % cache.size()];
    latest.pieces = PartitionOrTriangulate(vertices);
    latest.outline = std::move(vertices);
    return latest.pieces;
}

Vertices CollinearSimplify(std::span<const Vec2> vertices, float collinearityTolerance) {
    const size_t count = vertices.size();
    if (count < 3) return {vertices.begin(), vertices.end()};
    Vertices simplified;
    for (size_t i = 0; i < count; ++i) {
        const float area = Area(vertices[(i + count - 1) % count], vertices[i], vertices[(i + 1) % count]);
        if (!(std::fabs(area) <= collinearityTolerance)) simplified.push_back(vertices[i]);
    }
    return simplified;
}

float GetSignedArea(std::span<const Vec2> vertices) {
    float area = 0.0f;
    for (size_t i = 0; i < vertices.size(); ++i)
        area += Cross(vertices[i], vertices[(i + 1) % vertices.size()]);
    return area / 2.0f;
}

bool IsCounterClockWise(std::span<const Vec2> vertices) {
    return vertices.size() < 3 || GetSignedArea(vertices) > 0.0f;
}

void ForceCounterClockWise(Vertices& vertices) {
    if (!IsCounterClockWise(vertices)) std::reverse(vertices.begin(), vertices.end());
}

}  // namespace Kelo::Physics::ConvexDecomposer
