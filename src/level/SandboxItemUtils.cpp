/*
 * Helpers for level objects: checking the numbers of a record, building physics shapes from a
 * prefab, testing pointer hits, mirroring, fading and particle effects. They keep no state, and
 * those that take a pointer accept null. DesaturateObject and UnDesaturateObject form a pair, but
 * the caller has to remember the layer between them.
 */
#include "level/SandboxItemUtils.h"

#include <cmath>

#include "engine/picking/Collider.h"
#include "engine/picking/Picking.h"
#include "engine/render/ParticleSystem.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/objects/LevelObjects.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/math/Transform3.h"
#include "physics/math/shapes/PolygonShape.h"
#include "view/UtilsPicking.h"

using engine::ParticleSystem;
using engine::SceneObject;
using engine::Vector3;

namespace SandboxItemUtils {

bool AcceptNumbers(std::string_view kind, engine::Vector2 position, engine::Quaternion rotation,
                   std::initializer_list<float> others) {
    const bool areFinite = std::ranges::all_of(others, [](float value) { return std::isfinite(value); });
    // The dot product checks four components at once: squares can't cancel out, so one infinite or
    // NaN component spoils the sum. `others` only have to be finite, whatever their size.
    return AcceptRecord(areFinite && IsSane(Vector3(position)) && IsSane(Dot(rotation, rotation)), kind);
}

std::vector<KeloPhysics::PolygonShape> SolidShapesOf(const SceneObject* physicsPrefab,
                                                     const engine::Transform& pose, bool mirrored) {
    std::vector<KeloPhysics::PolygonShape> shapes;
    if (!physicsPrefab) return shapes;
    // The inverse of the pose brings the colliders into the object's own space, so the shapes
    // don't contain its position or rotation.
    const Kelo::Math::Transform2 origin =
        Kelo::Math::Transform3::Of(pose).ToTransform2().inverse_unoptimized();
    // Colliders on parts that are switched off count as well.
    for (const auto* collider :
         physicsPrefab->GetAllBelow<KeloPhysics::Scene::PolygonCollider>(engine::InactiveToo))
        for (KeloPhysics::PolygonShape& shape : collider->CreateConvexPolygons(origin, mirrored))
            shapes.push_back(std::move(shape));
    return shapes;
}

Vector3 PointerInWorld() {
    return Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
}

bool IsHit(const engine::Collider* hotSpot, const engine::Ray& ray) {
    // IsHitBy needs a place for the distance, which isn't used here.
    float distance = 0.0f;
    return hotSpot && hotSpot->IsActiveAndEnabled() &&
           hotSpot->IsHitBy(ray, engine::Picking::Unlimited, distance);
}

void SetMirrored(SceneObject* object, bool mirrored) {
    if (!object) return;
    const Vector3 scale = object->transform.LocalScale();
    // Flips only if the sign is wrong, so repeated calls do no harm: with `mirrored` set, -2 stays
    // -2 and 2 becomes -2.
    if ((scale.x < 0.0f) != mirrored) object->transform.SetLocalScale({-scale.x, scale.y, scale.z});
}

void DesaturateObject(SceneObject& object, SceneObject& visual) {
    constexpr float InFrontOfScenery = -10.0f;
    object.transform.SetPosition({object.transform.Position().XY(), InFrontOfScenery});
    visual.SetLayerOfTree(Utils::SCENEGEOSTATIC_LAYER);
}

void UnDesaturateObject(SceneObject& object, SceneObject& visual, int layer) {
    // Sets the position from x and y alone, which undoes the shift to the front. A depth the
    // object had before isn't restored.
    object.transform.SetPosition(object.transform.Position().XY());
    visual.SetLayerOfTree(layer);
}

void SetDesaturated(SandboxItem& item, bool desaturated) {
    if (desaturated)
        item.Desaturate();
    else
        item.UnDesaturate();
}

ParticleSystem* MakeEffect(const SceneObject* prefab, SceneObject& parent) {
    // The result is also null if the copy's root has no particle system.
    return prefab ? SceneObject::Copy(*prefab, &parent).Get<ParticleSystem>() : nullptr;
}

void TintEffect(ParticleSystem* effect, engine::Color color) {
    if (!effect) return;
    for (ParticleSystem* part : effect->Object().GetAllBelow<ParticleSystem>(engine::InactiveToo)) {
        if (part->Object().tag == "KeepsColor") continue;
        // Each part keeps its own transparency: one with an alpha of 0.4 is still at 0.4 after
        // tinting. Parts tagged KeepsColor are left out.
        part->m_Color = color.WithAlpha(part->m_Color.a);
        part->m_EndColor = color.WithAlpha(part->m_EndColor.a);
    }
}

void EndEffect(ParticleSystem* effect) {
    if (!effect) return;
    effect->Stop();
    // Stop comes first, so that nothing new is emitted once the remaining particles are removed.
    effect->Clear();
}

}  // namespace SandboxItemUtils
