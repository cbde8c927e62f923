/*
 * Ties a floating obstacle to the list in FlyingObjects and draws its outline from the splines of
 * its collision object. Created collects these splines once, and UpdateOutline draws one line for
 * each of them.
 */
#include "level/objects/FlyingObject.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/objects/FlyingObjects.h"
#include "physics/glue/PlaceableCollisionInfo.h"

FIELDS_OF_DERIVED(FlyingObject, SolidObject)

void FlyingObject::Created() {
    SolidObject::Created();
    // Without collision info the list of splines stays empty, and UpdateOutline draws no lines.
    if (!m_CollisionInfo) return;
    for (engine::Component* component : m_CollisionInfo->Object().Components())
        if (auto* spline = dynamic_cast<engine::SplineCurve*>(component))
            m_CollisionSplines.emplace_back(spline);
}

void FlyingObject::Started() {
    FlyingObjects::Register(this);
}

void FlyingObject::Destroyed() {
    FlyingObjects::Unregister(this);
}

void FlyingObject::SetScale(float scale) {
    // A scale of 2 becomes 1.5, for example.
    scale = engine::Clamp(scale, SandboxItem::MIN_NORMALIZED_SCALE, MAX_NORMALIZED_SCALE_FLYING_OBJECT);
    GetTransform().SetLocalScale({scale, scale, scale});
    UpdatePolygonShapes();
}

FlyingObject* FlyingObject::Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const {
    FlyingObject* copy = FlyingObjects::CreateFlyingObject(prefab, GetTransform().Position(), {});
    // The copy is made at the original's position, and only this call moves it by the offset and
    // gives it the original's scale.
    if (copy) copy->Place(GetTransform().Position() + offset, GetTransform().LocalScale());
    return copy;
}

void FlyingObject::UpdateOutline() {
    ShowMesh(!IsEditing());
    for (size_t i = 0; i < m_CollisionSplines.size(); i++) {
        // The index ties each spline to its own line, so the order of the splines must not change.
        engine::Line& outline = m_SandboxItem->ChalkOutline(Utils::OUTLINE_LAYER, i);
        m_SandboxItem->UpdateOutlinePointsFromSpline(outline, *m_CollisionSplines[i]);
        DashWhileBuilding(outline);
    }
}
