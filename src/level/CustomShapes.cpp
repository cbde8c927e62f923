/*
 * Answers whether a registered custom shape contains an anchor with the given guid, stopping at
 * the first match. Both overlap queries report false for every polygon.
 */
#include "level/CustomShapes.h"

#include <algorithm>

#include "level/CustomShape.h"

bool CustomShapes::AnchorUsedByShape(std::string_view guid) {
    return std::any_of(m_Shapes.begin(), m_Shapes.end(),
                       [&](const CustomShape* shape) { return shape->ContainsAnchorGuid(guid); });
}
bool CustomShapes::OverlapsPolygonShapeBlockingNodes(const KeloPhysics::PolygonShape&) { return false; }
bool CustomShapes::OverlapsPolygonShapeBlockingRoad(const KeloPhysics::PolygonShape&) { return false; }
void CustomShapes::AddToSimulation() {}
