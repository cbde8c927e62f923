#pragma once

#include <unordered_map>

#include "engine/scene/Ref.h"
#include "foundation/Singleton.h"

namespace Common::Determinism {

class OrderedBehaviour;

// Assigns the ids of OrderedBehaviour. If two components ask for the same id, the first one gets it.
class PersistentIdRegistry : public Base2::Singleton<PersistentIdRegistry> {
  public:
    // Returns the requested id if it is free, otherwise a new one. Returns -1 for objects outside saved
    // scenes, whose order doesn't matter.
    int VerifyOrGetNewId(OrderedBehaviour& component, int requestedId);
    void Clear();

  private:
    std::unordered_map<int, engine::Ref<OrderedBehaviour>> m_AllIds;
    int m_NextId = 0;  // above every id in use
    // When m_AllIds grows beyond this size, the ids of destroyed components are removed.
    size_t m_CleanupThreshold = 1000;
};

}  // namespace Common::Determinism
