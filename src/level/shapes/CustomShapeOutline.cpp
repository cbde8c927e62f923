/*
 * Keeps a shape's outline in three matching forms: the collider's local points, the corner objects
 * in m_Verts and the sides in m_Edges. Initialization goes from the points to corners and edges,
 * and then to the mesh. Editing goes the other way: corners change first, and RebuildCollider
 * copies them back into the points. Inserting or destroying a corner keeps m_Edges[i] starting at
 * m_Verts[i], but leaves the collider as it was until RebuildCollider runs.
 */
#include <algorithm>
#include <limits>

#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "physics/math/UtilsGeometry.h"

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

// The part of CustomShape for its corners, the edges between them, and the collider made from them.

// Makes a regular polygon that stands on one of its sides. The depth isn't used, because all shapes are as
// deep as the bridge is wide.
void CustomShape::InitializeFromParameters(int edgeCount, float radius, float, engine::Color color) {
    std::vector<Vector2> points;
    for (int i = 0; i < edgeCount; i++) {
        // The half step puts the first and the last corner at the same lowest height. With 4 edges
        // and radius 1 the angles are 45, 135, 225 and 315 degrees, so those two corners are
        // (-0.71, -0.71) and (0.71, -0.71).
        const float angle =
            2.0f * engine::Pi * (static_cast<float>(i) + 0.5f) / static_cast<float>(edgeCount);
        points.push_back(Vector2(engine::Sin(angle), engine::Cos(angle)) * -radius);
    }
    // Has to be set first, because Initialize applies m_Color and copies it to m_OriginalColor.
    m_Color = color;
    InitializeFromPointsList(points);
}

void CustomShape::InitializeFromPointsList(const std::vector<Vector2>& pointsLocalSpace) {
    m_PolygonCollider2D->m_Points = pointsLocalSpace;
    Initialize();
}

void CustomShape::Initialize() {
    CreateVertsAndEdges();
    HideVerts();
    RebuildMesh();
    SetColor(m_Color);
    m_OriginalColor = m_Color;
}

void CustomShape::CreateVertsAndEdges() {
    DestroyVertsAndEdges();
    for (const Vector2 point : m_PolygonCollider2D->m_Points)
        if (CustomShapeVert* vert = CreateVert(point)) m_Verts.emplace_back(vert);
    // The modulo closes the outline: three corners give the edges 0-1, 1-2 and 2-0.
    for (size_t i = 0; i < m_Verts.size(); i++)
        m_Edges.push_back({m_Verts[i], m_Verts[(i + 1) % m_Verts.size()]});
}

void CustomShape::DestroyVertsAndEdges() {
    for (const CustomShapeVert* vert : m_Verts) vert->Object().Discard();
    m_Verts.clear();
    m_Edges.clear();
}

CustomShapeVert* CustomShape::CreateVert(Vector2 localPos) {
    const SceneObject* prefab = Prefabs::Instance().m_CustomShapeVert;
    if (!prefab || !prefab->Get<CustomShapeVert>()) return nullptr;
    SceneObject& vert = SceneObject::Copy(*prefab, m_VertsParent);
    vert.transform.SetLocalPosition({localPos, 0.0f});
    return vert.Get<CustomShapeVert>();
}

// Splits side A-B into A-N and N-B. The edge is passed by value, because the stored edge loses its
// old end before that end is read from the parameter.
CustomShapeVert* CustomShape::InsertVertOnEdge(CustomShapeEdge edge, Vector2 worldPos) {
    const auto split = std::find(m_Edges.begin(), m_Edges.end(), edge);
    if (split == m_Edges.end()) {
        engine::LogWarning("Coult not find edge on insertion");
        return nullptr;
    }
    CustomShapeVert* vert = CreateVert({});
    if (!vert) return nullptr;
    vert->GetTransform().SetPosition({worldPos, 0.0f});
    vert->InverseScale(GetTransform().LocalScale());
    m_Verts.insert(std::find(m_Verts.begin(), m_Verts.end(), edge.m_VertA.Get()) + 1, vert);
    // Comes before the insertion, which may move the elements of m_Edges and invalidate `split`.
    split->m_VertB = vert;
    m_Edges.insert(split + 1, {vert, edge.m_VertB});
    return vert;
}

void CustomShape::DestroyVert(CustomShapeVert* vert) {
    if (std::erase(m_Verts, vert) == 0) return;
    vert->Object().Discard();
    const auto leaving =
        std::ranges::find_if(m_Edges, [&](const CustomShapeEdge& edge) { return edge.m_VertA == vert; });
    // Sides A-V and V-B become A-B. The side that starts at the corner is erased last, because its
    // end is needed here.
    for (CustomShapeEdge& edge : m_Edges)
        if (edge.m_VertB == vert) edge.m_VertB = leaving->m_VertB;
    m_Edges.erase(leaving);
}

// The result points into m_Edges, so it is invalid once a corner is inserted or destroyed. It is
// null without edges, and the first of equally near edges wins.
const CustomShapeEdge* CustomShape::GetNearestEdge(Vector3 worldPos) const {
    const CustomShapeEdge* nearest = nullptr;
    float minDistance = std::numeric_limits<float>::infinity();
    for (const CustomShapeEdge& edge : m_Edges) {
        const Vector3 a = edge.m_VertA->Position(), b = edge.m_VertB->Position();
        const float distance = Distance(Utils::NearestPointOnLineSegment(a, b, worldPos), worldPos);
        if (!(distance < minDistance)) continue;
        minDistance = distance;
        nearest = &edge;
    }
    return nearest;
}

void CustomShape::RecalculatePivot() {
    if (m_Verts.empty()) return;
    // Starts at a corner, so that the box doesn't include the world's origin.
    engine::Box corners{m_Verts.front()->Position(), {}};
    for (const CustomShapeVert* vert : m_Verts) corners.Include(vert->Position());
    if (Distance(corners.center, GetTransform().Position()) < 0.00001f) return;

    const auto keepInPlace = [&](const auto& handles) {
        for (const auto& handle : handles)
            handle->GetTransform().SetLocalPosition(
                GetTransform().VectorToLocal(handle->Position() - corners.center));
    };
    // The handles move along with the shape, so their new local positions are computed before it
    // moves. With the new center at x = 4, a corner at x = 6 of an unturned, unscaled shape gets
    // the local x 2, and is at 6 again afterwards.
    keepInPlace(m_Verts);
    keepInPlace(m_Pins);
    keepInPlace(m_Anchors);
    GetTransform().SetPosition(corners.center);
    UpdateSpawnTransform();
    m_Dirty = true;
}

void CustomShape::RebuildCollider() {
    m_PolygonCollider2D->m_Points.clear();
    for (const CustomShapeVert* vert : m_Verts)
        m_PolygonCollider2D->m_Points.push_back(vert->GetTransform().LocalPosition().XY());
    UpdatePolygonShapes();
}

std::vector<Vector2> CustomShape::GetVerticesInWorldSpace() const {
    std::vector<Vector2> vertices;
    for (const CustomShapeVert* vert : m_Verts) vertices.push_back(vert->Position().XY());
    return vertices;
}

// Also true for points on the drawn outline, which is 0.1 wide.
bool CustomShape::OverlapsPoint(Vector3 pos) const {
    constexpr float HalfOfLine = 0.05f;
    if (m_PolygonCollider2D->Contains(pos.XY())) return true;
    return std::ranges::any_of(m_Edges, [pos](const CustomShapeEdge& edge) {
        const Vector3 nearest =
            Utils::NearestPointOnLineSegment(edge.m_VertA->Position(), edge.m_VertB->Position(), pos);
        // Ignores the depth, so a pin or joint in front of the shape is tested like one inside it.
        return Distance(nearest.XY(), pos.XY()) <= HalfOfLine;
    });
}

void CustomShape::UpdatePolygonShapes() {
    if (m_CollisionInfo) m_PolygonShapes = m_CollisionInfo->CreatePolygonShapes_ForBuildMode();
}

// Compares with the shapes stored by the last UpdatePolygonShapes, not with the current corners.
bool CustomShape::OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const {
    return Utils::PolygonShapeOverlapsShapes(shape, m_PolygonShapes);
}
