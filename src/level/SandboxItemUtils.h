#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Collider;
class ParticleSystem;
struct Ray;
}  // namespace engine
namespace KeloPhysics {
struct PolygonShape;
}
class SandboxItem;

// Functions that the vehicles, flags, checkpoints and phases of a level share.
namespace SandboxItemUtils {

// Returns false and logs a warning if a record contains impossible numbers, such as NaN.
bool AcceptNumbers(std::string_view kind, engine::Vector2 position, engine::Quaternion rotation,
                   std::initializer_list<float> others);

template <class Kind>
Kind* Find(const std::vector<Kind*>& parts, std::string Kind::*id, std::string_view wanted) {
    const auto found = std::ranges::find_if(parts, [&](const Kind* part) { return part->*id == wanted; });
    return found == parts.end() ? nullptr : *found;
}

// The part nearest to `position`, the first one if several are equally near. Null if there are none.
template <class Parts>
auto Closest(Parts&& parts, engine::Vector2 position) {
    const auto distance = [&](const auto* part) {
        return (part->GetTransform().Position().XY() - position).LengthSquared();
    };
    const auto closest = std::ranges::min_element(parts, {}, distance);
    return closest == parts.end() ? nullptr : *closest;
}

// The solid shapes of a physics template, in world space, if it stood at `pose`.
std::vector<KeloPhysics::PolygonShape> SolidShapesOf(const engine::SceneObject* physicsPrefab,
                                                     const engine::Transform& pose, bool mirrored);
engine::Vector3 PointerInWorld();  // where the pointer is in the level's plane (z = 0)
bool IsHit(const engine::Collider* hotSpot, const engine::Ray& ray);

void SetMirrored(engine::SceneObject* object, bool mirrored);  // along x; accepts null

// While the player points at a vehicle, other vehicles, flags and checkpoints lose their color.
// SetDesaturated switches this for any of them. DesaturateObject and UnDesaturateObject do the work: the
// scenery is drawn without color while the player builds, so the object's visible part `visual` moves to the
// scenery's layer, and the object itself in front of the scenery. `layer` is the one that it had before.
void DesaturateObject(engine::SceneObject& object, engine::SceneObject& visual);
void UnDesaturateObject(engine::SceneObject& object, engine::SceneObject& visual, int layer);
void SetDesaturated(SandboxItem& item, bool desaturated);

engine::ParticleSystem* MakeEffect(const engine::SceneObject* prefab, engine::SceneObject& parent);
void TintEffect(engine::ParticleSystem* effect, engine::Color color);  // except parts tagged "KeepsColor"
void EndEffect(engine::ParticleSystem* effect);

}  // namespace SandboxItemUtils
