#pragma once

#include <string_view>
#include <vector>

namespace engine {
class Element;
class SceneObject;
}  // namespace engine

// A tree is the object itself and everything below it, inactive objects too, parents before their children.
namespace Utils {

// Stays where it is in the world, but keeps its local scale.
void SetParent(engine::SceneObject& object, engine::SceneObject* parent);

// Nothing happens without an object.
void SetLayerRecursively(engine::SceneObject* tree, int layer);
void ReplaceLayerRecursively(engine::SceneObject* tree, int oldLayer, int newLayer);

// By a part of the name, or by the whole tag.
std::vector<engine::SceneObject*> FindChildrenWithName(engine::SceneObject& tree, std::string_view part);
engine::SceneObject* FindChildWithName(engine::SceneObject& tree, std::string_view part);
std::vector<engine::SceneObject*> FindChildrenWithTag(engine::SceneObject& tree, std::string_view tag);
engine::SceneObject* FindChildWithTag(engine::SceneObject& tree, std::string_view tag);

// On the screen; touching edges do not count.
bool RectOverlaps(const engine::Element& a, const engine::Element& b);

}  // namespace Utils
