/*
 * Cuts the collider's outline into convex pieces again whenever gizmos are drawn, so that a change
 * to its points or its transform shows at once.
 */
#include "dev/geometry/ConvexDecomposerTester.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/scene/SceneObject.h"
#include "physics/math/shapes/ConvexDecomposer.h"

FIELDS_OF(ConvexDecomposerTester, show)

void ConvexDecomposerTester::Started() {
    col = Object().Get<engine::PolygonCollider2D>();
    if (!col) engine::LogError("'" + Object().name + "' has no PolygonCollider2D to decompose");
}

void ConvexDecomposerTester::OnDrawGizmos() {
    using namespace KeloPhysics::Viewers;
    if (!show || !col) return;
    Kelo::Physics::ConvexDecomposer::Vertices outline;
    // The collider's points are relative to its object, while gizmo lines need the scene's
    // coordinates.
    for (const engine::Vector2 point : col->m_Points)
        outline.emplace_back(GetTransform().PointToWorld(point));
    // The remainder closes each piece: with 4 corners, the last line runs from corner 3 to corner
    // 0.
    for (const auto& piece : Kelo::Physics::ConvexDecomposer::ConvexPartition(outline))
        for (size_t i = 0; i < piece.size(); i++)
            GlDrawer::DrawLine(At(piece[i]), At(piece[(i + 1) % piece.size()]), Colors::Green);
}
