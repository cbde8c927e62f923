/*
 * Registers each component while it is enabled, so that IsIn() can answer from this list without
 * visiting every object of the tree. The list doesn't own its entries: Disabled() has to take them
 * out before they are destroyed.
 */
#include "engine/ui/DestructiveControl.h"

#include <algorithm>
#include <vector>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"

namespace engine {

FIELDS_OF(DestructiveControl)

namespace {

std::vector<const DestructiveControl*>& AllActive() {
    static std::vector<const DestructiveControl*> all;
    return all;
}

}  // namespace

void DestructiveControl::Enabled() {
    AllActive().push_back(this);
}

void DestructiveControl::Disabled() {
    std::erase(AllActive(), this);
}

bool DestructiveControl::IsIn(const SceneObject& tree) {
    return std::ranges::any_of(AllActive(), [&](const DestructiveControl* one) {
        // The object itself is compared separately, so a mark on the tree's own root counts too.
        return &one->Object() == &tree || one->Object().IsBelow(tree);
    });
}

}  // namespace engine
