#include "level/shapes/CustomShape.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "level/shapes/CustomShapes.h"
#include "physics/bodies/Rigidbody.h"

FIELDS_OF(CustomShapeAnchor, m_BridgeJointGuid)
FIELDS_OF(CustomShapePin)
FIELDS_OF(CustomShape, m_Vertices, m_Pins, m_Anchors, m_IsStatic, m_Mass, m_PinMotorStrength,
          m_PinTargetVelocity, m_CollidesWithRoad, m_CollidesWithNodes, m_CollidesWithSplitNodes)

void CustomShape::Enabled() {
    CustomShapes::m_Shapes.push_back(this);
    m_SpawnPosition = GetTransform().Position();
    m_SpawnRotation = GetTransform().Rotation();
}

void CustomShape::Disabled() {
    std::erase(CustomShapes::m_Shapes, this);
}

bool CustomShape::ContainsAnchorGuid(std::string_view guid) const {
    return std::any_of(m_Anchors.begin(), m_Anchors.end(),
                       [&](const auto& anchor) { return anchor && anchor->m_BridgeJointGuid == guid; });
}

void CustomShape::Restore() {
    GetTransform().SetPositionAndRotation(m_SpawnPosition, m_SpawnRotation);
}

std::vector<engine::Vector2> CustomShape::GetVerticesInWorldSpace() const {
    std::vector<engine::Vector2> vertices;
    for (const engine::Vector2 vertex : m_Vertices)
        vertices.push_back(GetTransform().PointToWorld(vertex).XY());
    return vertices;
}
