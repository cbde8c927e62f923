#pragma once

#include <string_view>
#include <vector>

namespace engine {
class Element;
class SceneObject;
}  // namespace engine

// Helpers for a tree of scene objects, which is an object with everything below it. Inactive objects are
// included, and parents come before their children.
namespace Utils {

// Keeps the object's position in the world and its local scale.
void SetParent(engine::SceneObject& object, engine::SceneObject* parent);

// SetLayerRecursively and ReplaceLayerRecursively do nothing if `tree` is null.
void SetLayerRecursively(engine::SceneObject* tree, int layer);
void ReplaceLayerRecursively(engine::SceneObject* tree, int oldLayer, int newLayer);

// Names match if they contain `part`; tags must match as a whole.
std::vector<engine::SceneObject*> FindChildrenWithName(engine::SceneObject& tree, std::string_view part);
engine::SceneObject* FindChildWithName(engine::SceneObject& tree, std::string_view part);
std::vector<engine::SceneObject*> FindChildrenWithTag(engine::SceneObject& tree, std::string_view tag);
engine::SceneObject* FindChildWithTag(engine::SceneObject& tree, std::string_view tag);

// Compares the widgets' rectangles on the screen. Rectangles that only share an edge don't overlap.
bool RectOverlaps(const engine::Element& a, const engine::Element& b);

}  // namespace Utils
