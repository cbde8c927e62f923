/*
 * Searches and changes trees of scene objects, all but SetLayerRecursively by one depth-first
 * walk, ForEachInTree. The searches pass a test to FindInTree, which gathers each match in the
 * order of the walk. The versions for a single object take the first match from that list, so they
 * walk the whole tree as well and return null if nothing matches.
 */
#include "foundation/utils/UtilsScene.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"

using engine::SceneObject;

namespace {

template <class Visit>
void ForEachInTree(SceneObject& tree, const Visit& visit) {
    visit(tree);
    for (SceneObject* child : tree.Children()) ForEachInTree(*child, visit);
}

template <class Test>
std::vector<SceneObject*> FindInTree(SceneObject& tree, const Test& test) {
    std::vector<SceneObject*> found;
    ForEachInTree(tree, [&](SceneObject& object) {
        if (test(object)) found.push_back(&object);
    });
    return found;
}

SceneObject* FirstOf(const std::vector<SceneObject*>& objects) {
    return objects.empty() ? nullptr : objects.front();
}

}  // namespace

namespace Utils {

void SetParent(SceneObject& object, SceneObject* parent) {
    // Read before the parent changes and written back afterwards, so the object's size in the
    // world follows the scale of its new parent.
    const engine::Vector3 scale = object.transform.LocalScale();
    object.SetParent(parent);
    object.transform.SetLocalScale(scale);
}

void SetLayerRecursively(SceneObject* tree, int layer) {
    if (tree) tree->SetLayerOfTree(layer);
}

void ReplaceLayerRecursively(SceneObject* tree, int oldLayer, int newLayer) {
    if (!tree) return;
    ForEachInTree(*tree, [&](SceneObject& object) {
        // Objects on other layers keep theirs, but the walk still goes on to their children.
        if (object.layer == oldLayer) object.layer = newLayer;
    });
}

std::vector<SceneObject*> FindChildrenWithName(SceneObject& tree, std::string_view part) {
    // An empty `part` is found in each name, so it matches the whole tree, including `tree`
    // itself.
    return FindInTree(tree,
                      [&](const SceneObject& object) { return object.name.find(part) != std::string::npos; });
}
SceneObject* FindChildWithName(SceneObject& tree, std::string_view part) {
    return FirstOf(FindChildrenWithName(tree, part));
}

std::vector<SceneObject*> FindChildrenWithTag(SceneObject& tree, std::string_view tag) {
    return FindInTree(tree, [&](const SceneObject& object) { return object.tag == tag; });
}
SceneObject* FindChildWithTag(SceneObject& tree, std::string_view tag) {
    return FirstOf(FindChildrenWithTag(tree, tag));
}

bool RectOverlaps(const engine::Element& a, const engine::Element& b) {
    return a.PixelRect().Overlaps(b.PixelRect());
}

}  // namespace Utils
