#include "level/shapes/CustomShapes.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "physics/math/UtilsGeometry.h"

using KeloPhysics::PolygonShape;
using KeloPhysics::Scene::CustomShapeCollisionInfo;

namespace {

// Whether one of the shapes that this switch is set for lies there.
bool AnyOverlaps(const PolygonShape& polygon, bool CustomShape::*collides) {
    const auto& shapes = CustomShapes::m_Shapes;
    return std::any_of(shapes.begin(), shapes.end(), [&](const CustomShape* shape) {
        auto* solid = shape->Object().GetBelow<CustomShapeCollisionInfo>();
        return solid && shape->*collides &&
               Utils::PolygonShapeOverlapsShapes(polygon, solid->CreatePolygonShapes_ForBuildMode());
    });
}

}  // namespace

bool CustomShapes::AnchorUsedByShape(std::string_view guid) {
    return std::any_of(m_Shapes.begin(), m_Shapes.end(),
                       [&](const CustomShape* shape) { return shape->ContainsAnchorGuid(guid); });
}

bool CustomShapes::OverlapsPolygonShapeBlockingNodes(const PolygonShape& shape) {
    return AnyOverlaps(shape, &CustomShape::m_CollidesWithNodes);
}

bool CustomShapes::OverlapsPolygonShapeBlockingRoad(const PolygonShape& shape) {
    return AnyOverlaps(shape, &CustomShape::m_CollidesWithRoad);
}

void CustomShapes::AddToSimulation() {
    for (const auto& body : m_Bodies)
        if (body) body->DestroyNow();
    m_Bodies.clear();
    for (const CustomShape* shape : m_Shapes)
        if (auto* solid = shape->Object().GetBelow<CustomShapeCollisionInfo>())
            m_Bodies.emplace_back(solid->OnAddedToWorld());
}
