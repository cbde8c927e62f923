#include "bridge/tools/placement/RepeatedShape.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"

using engine::Vector2;

namespace {

// An edge with its ends ordered from left to right.
struct Piece {
    explicit Piece(const BridgeEdge& edge)
        : left(edge.m_JointA->Position().XY()),
          right(edge.m_JointB->Position().XY()),
          material(edge.GetMaterialType()) {
        if (right.x < left.x) std::swap(left, right);
    }
    Vector2 left, right;
    BridgeMaterialType material;
};

// Whether `b` is a copy of `a`, moved by `offset`. Compares the ends in both orders, because left and right
// are arbitrary for an upright piece.
bool AreAlike(const Piece& a, const Piece& b, Vector2 offset) {
    constexpr float Tolerance = 0.15f;  // metres between equal pieces that were drawn without the grid
    const auto meet = [&](Vector2 p, Vector2 q) { return Distance(p + offset, q) < Tolerance; };
    return a.material == b.material && ((meet(a.left, b.left) && meet(a.right, b.right)) ||
                                        (meet(a.left, b.right) && meet(a.right, b.left)));
}

bool AreParallel(const Piece& a, const Piece& b) {
    constexpr float SineOfTolerance = 0.3f;  // 17 degrees
    const Vector2 u = (a.right - a.left).Normalized(), v = (b.right - b.left).Normalized();
    return std::fabs(u.x * v.y - u.y * v.x) < SineOfTolerance;
}

// Whether enough of a shape has been repeated, and enough is still to come. `offset` leads from the shape to
// its repetition.
bool IsWorthCopying(const std::vector<Piece>& pieces, const Piece& drawn, Vector2 offset) {
    constexpr int Some = 4, Many = 8;
    std::vector<Piece> repeated, others;
    for (const Piece& piece : pieces) {
        const auto isTwin = [&](const Piece& other) { return AreAlike(piece, other, offset); };
        (std::ranges::any_of(pieces, isTwin) ? repeated : others).push_back(piece);
    }
    // Parallel pieces alone, such as a row of road, are no shape.
    if (std::ranges::all_of(repeated, [&](const Piece& piece) { return AreParallel(piece, drawn); }))
        return false;
    // Pieces of the shape that haven't been repeated yet. The shape ends where its repetition begins.
    const float start =
        offset.x > 0.0f
            ? std::ranges::min(repeated, {}, [](auto& p) { return p.left.x; }).left.x
            : std::ranges::max(repeated, {}, [](auto& p) { return p.right.x; }).right.x + offset.x;
    const auto missing = std::ranges::count_if(others, [&](const Piece& piece) {
        return piece.left.x > start && piece.right.x < start + std::fabs(offset.x);
    });
    // Also worth it: a long row of equal triangles.
    const auto row = std::ranges::count(repeated, drawn.material, &Piece::material);
    return (std::ssize(repeated) >= Some && missing >= Some) || row >= Many;
}

}  // namespace

bool IsDrawnAgain(const BridgeEdge& drawn) {
    // Ropes have a different length at each place, so copying them doesn't help.
    if (drawn.GetMaterialType() == BridgeMaterialType::ROPE ||
        drawn.GetMaterialType() == BridgeMaterialType::CABLE)
        return false;
    std::vector<Piece> pieces;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) pieces.emplace_back(*edge);
    const Piece last(drawn);
    return std::ranges::any_of(pieces, [&](const Piece& piece) {
        const Vector2 offset = last.left - piece.left;
        return std::fabs(offset.x) > 1.0f && AreAlike(piece, last, offset) &&
               IsWorthCopying(pieces, last, offset);
    });
}
