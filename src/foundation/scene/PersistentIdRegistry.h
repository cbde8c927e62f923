#pragma once

#include <unordered_map>

#include "engine/scene/Ref.h"
#include "foundation/Singleton.h"

namespace Common::Determinism {

class OrderedBehaviour;

// Gives out the persistent ids. Of two components with the same stored id, the one that asks first keeps it.
class PersistentIdRegistry : public Base2::Singleton<PersistentIdRegistry> {
  public:
    // The id that the component shall carry; -1 outside saved scenes, where nothing is ever compared by it.
    int VerifyOrGetNewId(OrderedBehaviour& component, int requestedId);
    void Clear();

  private:
    std::unordered_map<int, engine::Ref<OrderedBehaviour>> m_AllIds;
    int m_NextId = 0;         // above every id given out
    size_t m_MostIds = 1000;  // beyond that, those of destroyed components are forgotten
};

}  // namespace Common::Determinism
