#include "bridge/tools/placement/RepeatedShape.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"

using engine::Vector2;

namespace {

// An edge with its ends ordered from left to right.
struct Piece {
    Vector2 left, right;
    BridgeMaterialType material;
    Vector2 Way() const { return right - left; }
};

Piece PieceOf(const BridgeEdge& edge) {
    Vector2 a = edge.m_JointA->Position().XY(), b = edge.m_JointB->Position().XY();
    if (b.x < a.x) std::swap(a, b);
    return {a, b, edge.GetMaterialType()};
}

constexpr float Unsteady = 0.15f;  // metres between equal pieces that were drawn without the grid
constexpr float Similar = 0.75f;   // metres between pieces that are roughly the same

// Whether `b` is a copy of `a`, moved by `offset`. Compares the ends in both orders, because left and right
// are arbitrary for an upright piece.
bool AreAlike(const Piece& a, const Piece& b, Vector2 offset, float tolerance = Unsteady) {
    const auto meet = [&](Vector2 p, Vector2 q) { return Distance(p + offset, q) < tolerance; };
    return a.material == b.material && ((meet(a.left, b.left) && meet(a.right, b.right)) ||
                                        (meet(a.left, b.right) && meet(a.right, b.left)));
}

bool HasTwin(const std::vector<Piece>& pieces, const Piece& piece, Vector2 offset,
             float tolerance = Unsteady) {
    return std::ranges::any_of(pieces,
                               [&](const Piece& other) { return AreAlike(piece, other, offset, tolerance); });
}

// Parallel pieces alone, such as a row of road, are no shape.
bool AreParallel(const Piece& a, const Piece& b) {
    constexpr float Sine = 0.3f;
    const Vector2 u = a.Way().Normalized(), v = b.Way().Normalized();
    return std::fabs(u.x * v.y - u.y * v.x) < Sine;
}

// How far the bridge's outermost joint is beyond the last piece of that material, in metres.
float RoomBeyond(const std::vector<Piece>& pieces, BridgeMaterialType material, bool toTheRight) {
    const float sign = toTheRight ? 1.0f : -1.0f;
    float end = -std::numeric_limits<float>::max(), farthest = end;
    for (const Piece& piece : pieces)
        if (piece.material == material) end = std::max({end, sign * piece.left.x, sign * piece.right.x});
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive()) farthest = std::max(farthest, sign * joint->Position().x);
    return farthest - end;
}

bool IsWorthCopying(const std::vector<Piece>& pieces, const Piece& drawn, Vector2 offset) {
    constexpr int Some = 4, Many = 8;
    constexpr float Far = 0.5f;  // room that has to be left, as a share of the length drawn so far
    std::vector<Piece> repeated, others;
    for (const Piece& piece : pieces) {
        if (HasTwin(pieces, piece, offset))
            repeated.push_back(piece);
        else if (!HasTwin(pieces, piece, -offset) && !HasTwin(pieces, piece, offset, Similar))
            others.push_back(piece);
    }
    if (std::ranges::all_of(repeated, [&](const Piece& piece) { return AreParallel(piece, drawn); }))
        return false;
    const float left = std::ranges::min(repeated, {}, [](const Piece& piece) { return piece.left.x; }).left.x;
    const float right =
        std::ranges::max(repeated, {}, [](const Piece& piece) { return piece.right.x; }).right.x;
    // Pieces of the first shape that haven't been repeated yet. The first shape ends where the second begins.
    const auto missing = std::ranges::count_if(others, [&](const Piece& piece) {
        return offset.x > 0.0f ? piece.left.x > left && piece.right.x < left + offset.x
                               : piece.right.x < right && piece.left.x > right + offset.x;
    });
    if (std::ssize(repeated) >= Some && missing >= Some) return true;
    // Also worth it: a row of equal triangles with much room left.
    const float length = right - left + std::fabs(offset.x);
    return std::ssize(repeated) >= Many && RoomBeyond(pieces, drawn.material, offset.x > 0.0f) > Far * length;
}

}  // namespace

bool IsDrawnAgain(const BridgeEdge& drawn) {
    constexpr float Nearest = 1.0f;
    const BridgeMaterialType material = drawn.GetMaterialType();
    // Ropes have a different length at each place, so copying them doesn't help.
    if (material == BridgeMaterialType::ROPE || material == BridgeMaterialType::CABLE) return false;
    std::vector<Piece> pieces;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) pieces.push_back(PieceOf(*edge));
    const Piece last = PieceOf(drawn);
    return std::ranges::any_of(pieces, [&](const Piece& piece) {
        const Vector2 offset = last.left - piece.left;
        return std::fabs(offset.x) > Nearest && AreAlike(piece, last, offset) &&
               IsWorthCopying(pieces, last, offset);
    });
}
