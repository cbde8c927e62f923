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
std::vector<Entity*>& UnfreedEntities() {
    static auto& entities = *new std::vector<Entity*>;
    return entities;
}

void AddToUnfreed(ControlBlock* control) {
    if (std::exchange(control->isInUnfreedList, true)) return;
    UnfreedEntities().push_back(control->entity);
}

}  // namespace

Entity::~Entity() {
    m_Control->alive = false;
    m_Control->entity = nullptr;
    ReleaseRef(m_Control);
}

void Entity::MarkDestroyed() {
    m_Control->alive = false;
    AddToUnfreed(m_Control);
}

void ReleaseRef(ControlBlock* control) {
    if (--control->refCount == 0) delete control;
}

void ReleaseStrongRef(ControlBlock* control) {
    if (--control->strongRefCount == 0 && !control->alive && control->entity) AddToUnfreed(control);
    ReleaseRef(control);
}

void FailOnEmptyRef(const char* use, bool wasDestroyed) {
    SetLogPrinted(true);
    LogError(std::string(wasDestroyed ? "A destroyed object" : "A reference that was never set") +
             " is used: " + use);
    std::abort();
}

void FreeDestroyed() {
    // Removing a large bridge destroys tens of thousands of entities. Freeing all of them at once would delay
    // a frame. The more are waiting, the more are freed in each frame, so the list can't grow forever.
    const size_t maxAtOnce = std::max<size_t>(500, UnfreedEntities().size() / 40);
    for (size_t i = 0; i < maxAtOnce && !UnfreedEntities().empty(); i++) {
        Entity* const entity = UnfreedEntities().back();
        UnfreedEntities().pop_back();
        entity->m_Control->isInUnfreedList = false;
        if (entity->m_Control->strongRefCount == 0) delete entity;
    }
}

}  // namespace engine
