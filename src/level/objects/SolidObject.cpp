/*
 * Keeps the polygon shapes of an obstacle in step with its position and answers overlap tests from
 * them. The tests read the stored shapes, so they are only as recent as the last
 * UpdatePolygonShapes.
 */
#include "level/objects/SolidObject.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "level/SandboxItem.h"
#include "physics/glue/PlaceableCollisionInfo.h"
#include "physics/math/UtilsGeometry.h"

using KeloPhysics::PolygonShape;

FIELDS_OF(SolidObject, m_MeshRenderer, m_MeshCollider, m_CollisionInfo)

void SolidObject::UpdatePolygonShapes() {
    if (m_CollisionInfo) m_PolygonShapes = m_CollisionInfo->CreatePolygonShapes_ForBuildMode();
}

bool SolidObject::OverlapsPolygonShape(const PolygonShape& shape) const {
    return Utils::PolygonShapeOverlapsShapes(shape, m_PolygonShapes);
}

bool SolidObject::OverlapsRect(const engine::Rect& rect) const {
    return Utils::RectOverlapsShapes(rect, m_PolygonShapes);
}

void SolidObject::AddToSimulation() {
    if (m_CollisionInfo) m_CollisionInfo->OnAddedToWorld();
}

void SolidObject::DisableOutline() {
    m_SandboxItem->DisableOutline();
    ShowMesh(true);
}

void SolidObject::Place(engine::Vector3 pos, engine::Vector3 scale) {
    GetTransform().SetPosition(pos);
    if (scale.Length() > 0.0f) GetTransform().SetLocalScale(scale);
    // Comes last, so that the shapes are made from the new position and scale.
    UpdatePolygonShapes();
}

void SolidObject::ShowMesh(bool shown) {
    // Switches the mesh's scene object, whereas Rocks::Hide switches the renderer, so neither call
    // undoes the other.
    m_MeshRenderer->Object().SetActive(shown);
}
