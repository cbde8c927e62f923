#include "engine/scene/Ref.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "engine/core/Log.h"

namespace engine {
namespace {

// Destroyed objects and components whose memory wasn't freed yet. The list itself is never freed, because
// references may still be released while the program ends.
std::vector<Entity*>& Buried() {
    static auto& buried = *new std::vector<Entity*>;
    return buried;
}

void AddToBuried(ControlBlock* control) {
    if (std::exchange(control->buried, true)) return;
    Buried().push_back(control->entity);
}

}  // namespace

Entity::~Entity() {
    m_Control->alive = false;
    m_Control->entity = nullptr;
    ReleaseHolder(m_Control);
}

void Entity::Bury() {
    m_Control->alive = false;
    AddToBuried(m_Control);
}

void ReleaseHolder(ControlBlock* control) {
    if (--control->holders == 0) delete control;
}

void ReleaseKeeper(ControlBlock* control) {
    if (--control->keepers == 0 && !control->alive && control->entity) AddToBuried(control);
    ReleaseHolder(control);
}

void FailOnEmptyRef(const char* use, bool wasDestroyed) {
    SetLogPrinted(true);
    LogError(std::string(wasDestroyed ? "A destroyed object" : "A reference that was never set") +
             " is used: " + use);
    std::abort();
}

void FreeBuried() {
    // Removing a large bridge destroys tens of thousands of entities. Freeing all of them at once would delay
    // a frame. The more are waiting, the more are freed in each frame, so the list can't grow forever.
    const size_t mostAtOnce = std::max<size_t>(500, Buried().size() / 40);
    for (size_t i = 0; i < mostAtOnce && !Buried().empty(); i++) {
        Entity* const entity = Buried().back();
        Buried().pop_back();
        entity->m_Control->buried = false;
        if (entity->m_Control->keepers == 0) delete entity;
    }
}

}  // namespace engine
