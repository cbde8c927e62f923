/*
 * Creates and destroys the level's shapes and their handles, and passes calls for the whole level
 * on to the single shapes. The overlap queries stop at shapes found by FindActive and use the
 * polygon shapes that each shape has stored, so UpdatePolygonShapes has to run after shapes
 * change. Colors, Restore and the reattaching of anchors go through all of m_Shapes instead.
 */
#include "level/shapes/CustomShapes.h"

#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"
#include "level/shapes/CustomShapeCollisionInfo.h"

using engine::SceneObject;
using engine::Vector3;
using KeloPhysics::PolygonShape;

namespace {

// Shared by pins and anchors. The handle is a child of the scaled shape, so the scale is undone to
// keep its size. The caller adds it to the shape's list.
template <class Handle>
Handle* CreateHandle(const SceneObject* prefab, Vector3 pos, SceneObject* parent, Vector3 shapeScale) {
    Handle* handle = Instantiate<Handle>(prefab, pos, {}, parent);
    if (handle) handle->InverseScale(shapeScale);
    return handle;
}

}  // namespace

// Restore sets the pose once more, now below the shape's parent, as it does after each run. So the first run
// and all later ones start from exactly the same numbers.
CustomShape* CustomShapes::CreateCustomShape(const SceneObject* prefab, Vector3 pos, engine::Quaternion rot) {
    CustomShape* shape = Create(prefab, pos, rot);
    if (!shape) return nullptr;
    shape->m_SandboxItem->SetParent();
    // Restore takes the pose from these fields, so they are set before the call.
    shape->m_SpawnPos = pos;
    shape->m_SpawnRot = rot;
    shape->Restore();
    return shape;
}

void CustomShapes::DestroyCustomShape(CustomShape* shape) {
    if (!shape) return;
    Destroy(shape);
    while (!shape->m_Anchors.empty()) shape->DestroyAnchor(shape->m_Anchors.back());
}

void CustomShapes::DestroyAll() {
    for (CustomShape* shape : m_Shapes) DestroyCustomShape(shape);
    m_Shapes.clear();
}

CustomShapePin* CustomShapes::CreatePin(Vector3 pos, SceneObject* parent, Vector3 shapeScale) {
    auto* pin = CreateHandle<CustomShapePin>(Prefabs::Instance().m_CustomShapePin, pos, parent, shapeScale);
    // MakeProxy compares the pin's later position with this one, to save the exact original
    // numbers.
    if (pin) pin->m_PlacedAt = pos;
    return pin;
}

// Makes only the handle. AddAnchor then creates a joint for it, while AttachAnchor connects an
// existing one.
CustomShapeAnchor* CustomShapes::CreateAnchor(Vector3 pos, SceneObject* parent, Vector3 shapeScale) {
    return CreateHandle<CustomShapeAnchor>(Prefabs::Instance().m_CustomShapeAnchor, pos, parent, shapeScale);
}

bool CustomShapes::OverlapsPolygonShape(const PolygonShape& shape) {
    return FindActive([&](const CustomShape& other) { return other.OverlapsPolygonShape(shape); });
}

bool CustomShapes::OverlapsPolygonShapeBlockingRoad(const PolygonShape& shape) {
    return FindActive([&](const CustomShape& other) {
        return other.m_CollidesWithRoad && other.OverlapsPolygonShape(shape);
    });
}

// Looks at m_CollidesWithNodes alone: a shape with only m_CollidesWithSplitNodes set doesn't block
// here.
bool CustomShapes::OverlapsPolygonShapeBlockingNodes(const PolygonShape& shape) {
    return FindActive([&](const CustomShape& other) {
        return other.m_CollidesWithNodes && other.OverlapsPolygonShape(shape);
    });
}

bool CustomShapes::AnchorUsedByShape(std::string_view bridgeGuid) {
    return FindActive([&](const CustomShape& shape) { return shape.ContainsAnchorGuid(bridgeGuid); });
}

// SetColor overwrites m_Color too, but not m_OriginalColor, from which RemoveOverrideColor brings
// the color back.
void CustomShapes::OverrideColor(engine::Color color) {
    for (CustomShape* shape : m_Shapes) shape->SetColor(color);
}

void CustomShapes::RemoveOverrideColor() {
    for (CustomShape* shape : m_Shapes) shape->SetColor(shape->m_OriginalColor);
}

void CustomShapes::AddToSimulation() {
    ForEachActive([](const CustomShape& shape) {
        if (shape.m_CollisionInfo) shape.m_CollisionInfo->OnAddedToWorld();
    });
}

void CustomShapes::Restore() {
    for (CustomShape* shape : m_Shapes) {
        // Each shape leaves the simulation before its pose is set back.
        shape->EndSimulation();
        shape->Restore();
    }
}

void CustomShapes::ReattachAnchorsToCustomShapes() {
    for (const CustomShape* shape : m_Shapes)
        for (const CustomShapeAnchor* anchor : shape->m_Anchors) anchor->AttachBridgeJoint();
}
