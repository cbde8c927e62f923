#include "bridge/tools/placement/RepeatedShape.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"

using engine::Vector2;

namespace {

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

bool AreAlike(const Piece& a, const Piece& b, Vector2 offset) {
    constexpr float Unsteady = 0.15f;  // a hand without a grid
    return a.material == b.material && Distance(a.left + offset, b.left) < Unsteady &&
           Distance(a.right + offset, b.right) < Unsteady;
}

bool HasTwin(const std::vector<Piece>& pieces, const Piece& piece, Vector2 offset) {
    return std::ranges::any_of(pieces, [&](const Piece& other) { return AreAlike(piece, other, offset); });
}

// Parallel ropes or a row of road are no shape.
bool AreParallel(const Piece& a, const Piece& b) {
    constexpr float Sine = 0.3f;
    const Vector2 u = a.Way().Normalized(), v = b.Way().Normalized();
    return std::fabs(u.x * v.y - u.y * v.x) < Sine;
}

// How far the farthest joint lies beyond them.
float RoomBeside(float left, float right) {
    float room = 0.0f;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive())
            room = std::max({room, left - joint->Position().x, joint->Position().x - right});
    return room;
}

bool IsWorthCopying(const std::vector<Piece>& pieces, const Piece& drawn, Vector2 offset) {
    constexpr int Some = 4, Many = 8;
    constexpr float Far = 0.4f;  // as a share of what is there
    std::vector<Piece> repeated, others;
    for (const Piece& piece : pieces) {
        if (HasTwin(pieces, piece, offset))
            repeated.push_back(piece);
        else if (!HasTwin(pieces, piece, -offset))
            others.push_back(piece);
    }
    if (std::ranges::all_of(repeated, [&](const Piece& piece) { return AreParallel(piece, drawn); }))
        return false;
    const float left = std::ranges::min(repeated, {}, [](const Piece& piece) { return piece.left.x; }).left.x;
    const float right =
        std::ranges::max(repeated, {}, [](const Piece& piece) { return piece.right.x; }).right.x;
    // The rest of the first one, which ends where the second begins.
    const auto missing = std::ranges::count_if(others, [&](const Piece& piece) {
        return offset.x > 0.0f ? piece.left.x > left && piece.right.x < left + offset.x
                               : piece.right.x < right && piece.left.x > right + offset.x;
    });
    if (std::ssize(repeated) >= Some && missing >= Some) return true;
    // A row of the same triangles, not yet at its end.
    const float from = std::min(left, left + offset.x), to = std::max(right, right + offset.x);
    return std::ssize(repeated) >= Many && RoomBeside(from, to) > Far * (to - from);
}

}  // namespace

bool IsDrawnAgain(const BridgeEdge& drawn) {
    constexpr float Nearest = 1.0f;
    const BridgeMaterialType material = drawn.GetMaterialType();
    // Each rope has the length that its place asks for.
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
