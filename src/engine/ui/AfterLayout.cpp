/*
 * Keeps the enabled components in one shared list and calls them in turn.
 */
#include "engine/ui/AfterLayout.h"

#include <vector>

namespace engine {
namespace {

std::vector<AfterLayout*>& InOrder() {
    static std::vector<AfterLayout*> all;
    return all;
}

}  // namespace

void AfterLayout::Enabled() {
    InOrder().push_back(this);
}

void AfterLayout::Disabled() {
    std::erase(InOrder(), this);
}

void AfterLayout::CallAll() {
    // LaidOut() must not enable or disable an AfterLayout, because that changes the list during
    // the loop.
    for (AfterLayout* component : InOrder()) component->LaidOut();
}

}  // namespace engine
