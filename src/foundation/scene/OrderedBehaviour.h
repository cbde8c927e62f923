#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Common::Determinism {

// A component with an id that stays the same across runs. The simulation orders its members by this id, and
// its log names them by it.
class OrderedBehaviour : public engine::Component {
    FIELDS(OrderedBehaviour)
    void Created() override { VerifyOrGetNewId(); }

    int persistentId() const { return m_PersistentId; }
    std::string nameWithId() const;  // such as "Node#12"
    void VerifyOrGetNewId();

  private:
    int m_PersistentId = -1;
};

}  // namespace Common::Determinism
