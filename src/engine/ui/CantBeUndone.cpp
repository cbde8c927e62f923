/*
 * Keeps raw pointers to the enabled components in one list, so IsIn() checks only these instead of
 * searching the tree. Disabled() must therefore run before a component is destroyed.
 */
#include "engine/ui/CantBeUndone.h"

#include <algorithm>
#include <vector>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"

namespace engine {

FIELDS_OF(CantBeUndone)

namespace {

std::vector<const CantBeUndone*>& AllThatAreOn() {
    static std::vector<const CantBeUndone*> all;
    return all;
}

}  // namespace

void CantBeUndone::Enabled() {
    AllThatAreOn().push_back(this);
}

void CantBeUndone::Disabled() {
    std::erase(AllThatAreOn(), this);
}

bool CantBeUndone::IsIn(const SceneObject& tree) {
    // Climbs from each entry to the tree, so an empty list costs nothing.
    return std::ranges::any_of(AllThatAreOn(), [&](const CantBeUndone* one) {
        return &one->Object() == &tree || one->Object().IsBelow(tree);
    });
}

}  // namespace engine
