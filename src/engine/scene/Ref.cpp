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

void AddToBuried(Life* life) {
    if (std::exchange(life->buried, true)) return;
    Buried().push_back(life->entity);
}

}  // namespace

Entity::~Entity() {
    m_Life->alive = false;
    m_Life->entity = nullptr;
    ReleaseHolder(m_Life);
}

void Entity::Bury() {
    m_Life->alive = false;
    AddToBuried(m_Life);
}

void ReleaseHolder(Life* life) {
    if (--life->holders == 0) delete life;
}

void ReleaseKeeper(Life* life) {
    if (--life->keepers == 0 && !life->alive && life->entity) AddToBuried(life);
    ReleaseHolder(life);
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
        entity->m_Life->buried = false;
        if (entity->m_Life->keepers == 0) delete entity;
    }
}

}  // namespace engine
