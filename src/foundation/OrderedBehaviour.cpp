/*
 * Keeps a behaviour's persistent id, which is registered as a field, and shows it in the name.
 */
#include "foundation/OrderedBehaviour.h"

#include "engine/FieldValues.h"
#include "engine/SceneObject.h"
#include "foundation/PersistentIdRegistry.h"

namespace Common::Determinism {

FIELDS_OF(OrderedBehaviour, m_PersistentId)

std::string OrderedBehaviour::nameWithId() const {
    return Object().name + "#" + std::to_string(m_PersistentId);
}

// The registry's answer replaces the current id, so the id may differ afterwards.
void OrderedBehaviour::VerifyOrGetNewId() {
    m_PersistentId = PersistentIdRegistry::instance().VerifyOrGetNewId(*this, m_PersistentId);
}

}  // namespace Common::Determinism
