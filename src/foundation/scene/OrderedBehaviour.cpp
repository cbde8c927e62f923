/*
 * Gets the component's id from PersistentIdRegistry and builds its log name.
 */
#include "foundation/scene/OrderedBehaviour.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "foundation/scene/PersistentIdRegistry.h"

namespace Common::Determinism {

FIELDS_OF(OrderedBehaviour, m_PersistentId)

std::string OrderedBehaviour::nameWithId() const {
    return Object().name + "#" + std::to_string(m_PersistentId);
}

// The stored id is only a request; the registry's answer replaces it.
void OrderedBehaviour::VerifyOrGetNewId() {
    m_PersistentId = PersistentIdRegistry::instance().VerifyOrGetNewId(*this, m_PersistentId);
}

}  // namespace Common::Determinism
