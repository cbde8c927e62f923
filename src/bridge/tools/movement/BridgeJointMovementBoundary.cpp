#include <algorithm>
#include <optional>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "engine/math/Numbers.h"
#include "engine/render/Line.h"
#include "foundation/utils/UtilsLayers.h"

// The part of BridgeJointMovement for the area in which the joint can move. For each edge, that is a circle
// around the edge's other end, with the edge's maximum length as its radius.

using engine::Vector3;

namespace {

// The circles of ropes and cables are too large to be drawn, or to be followed by the joint.
bool HasBoundary(const BridgeEdge& edge) {
    return edge.GetMaterialType() != BridgeMaterialType::ROPE &&
           edge.GetMaterialType() != BridgeMaterialType::CABLE;
}

}  // namespace

bool BridgeJointMovement::PosSatisfiesContraint(Vector3 pos, const BridgeJoint& anchor, float radius) {
    return Distance(pos, anchor.Position()) < radius;
}

bool BridgeJointMovement::PosSatisfiesAllContraints(Vector3 pos, const BridgeJoint* anchor, Edges edges) {
    return std::ranges::all_of(edges, [&](const BridgeEdge* edge) {
        const BridgeJoint& end = *edge->OtherJoint(m_SelectedJoint);
        return &end == anchor || PosSatisfiesContraint(pos, end, edge->GetMaxLength());
    });
}

bool BridgeJointMovement::PosInsideBoundary(Vector3 pos, Edges edges) {
    return PosSatisfiesAllContraints(pos, nullptr, edges);
}

// For a pointer outside the area, finds a position on the border: each circle has one in the direction of the
// pointer, and the nearest to the pointer wins. If there is none, returns the pointer's own position.
Vector3 BridgeJointMovement::CalculateTargetPos(Vector3 mouseWorldPos, const BridgeJoint& joint,
                                                Edges edges) {
    if (PosInsideBoundary(mouseWorldPos, edges)) return mouseWorldPos;
    std::optional<Vector3> best;
    for (const BridgeEdge* edge : edges) {
        const BridgeJoint& end = *edge->OtherJoint(&joint);
        const Vector3 outwards = (mouseWorldPos - end.Position()).Normalized();
        const bool liesBetweenThem = Dot(outwards, mouseWorldPos - joint.Position()) < 0.0f;
        if (!HasBoundary(*edge) || liesBetweenThem) continue;
        const Vector3 onCircle = end.Position() + outwards * edge->GetMaxLength();
        if (!PosSatisfiesAllContraints(onCircle, &end, edges)) continue;
        if (!best || Distance(onCircle, mouseWorldPos) < Distance(*best, mouseWorldPos)) best = onCircle;
    }
    return best.value_or(mouseWorldPos);
}

void BridgeJointMovement::CreateMovementBoundary() {
    for (engine::Line* arc : m_Arcs) ToolLines::Destroy(arc);
    m_Arcs.clear();
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(m_SelectedJoint);
    for (const BridgeEdge* edge : edges)
        if (HasBoundary(*edge)) CreateArcs(*edge->OtherJoint(m_SelectedJoint), edge->GetMaxLength(), edges);
}

// Draws those parts of a circle that lie inside all other circles. Angles start at the top and go clockwise.
void BridgeJointMovement::CreateArcs(const BridgeJoint& anchor, float radius, Edges constraints) {
    constexpr float SampleDistance = 0.05f;
    const float step = SampleDistance / radius * engine::RadiansToDegrees;
    const int samples = engine::RoundToInt(360.0f / step);
    std::optional<float> from;
    for (int i = 0; i <= samples; i++) {
        const float degrees = std::min(static_cast<float>(i) * step, 360.0f);
        const float angle = degrees * engine::DegreesToRadians;
        const Vector3 sample = anchor.Position() + Vector3(engine::Sin(angle), engine::Cos(angle)) * radius;
        if (i < samples && PosSatisfiesAllContraints(sample, &anchor, constraints)) {
            if (!from) from = degrees;
        } else if (from) {
            CreateArc(anchor.Position(), radius, *from, degrees);
            from.reset();
        }
    }
}

void BridgeJointMovement::CreateArc(Vector3 center, float radius, float fromDegrees, float toDegrees) {
    constexpr int Points = 128;
    constexpr Vector3 InFront(0.0f, 0.0f, -10.0f);
    engine::Line& arc = ToolLines::MakeDashed("arc", Utils::FOREGROUND_LAYER);
    arc.SetArc(center + InFront, radius, 90.0f - fromDegrees, 90.0f - toDegrees, Points - 1);
    ToolLines::FitDashesToZoom(arc);
    ToolLines::SetVisible(&arc, true);
    m_Arcs.emplace_back(&arc);
}

void BridgeJointMovement::UpdateArcs() {
    for (engine::Line* arc : m_Arcs)
        if (arc) ToolLines::FitDashesToZoom(*arc);
}

void BridgeJointMovement::DisableArcs() {
    for (engine::Line* arc : m_Arcs) ToolLines::SetVisible(arc, false);
}
