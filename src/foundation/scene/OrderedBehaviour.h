#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Common::Determinism {

// A component with a number of its own that stays the same across runs: what orders the members of the
// simulation and names them in its log.
class OrderedBehaviour : public engine::Component {
    FIELDS(OrderedBehaviour)
    void Created() override { VerifyOrGetNewId(); }

    int persistentId() const { return m_PersistentId; }
    std::string nameWithId() const;  // "Node#12"
    void VerifyOrGetNewId();

  private:
    int m_PersistentId = -1;
};

}  // namespace Common::Determinism
