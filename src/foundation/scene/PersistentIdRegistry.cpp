/*
 * Hands out ids from a map of components, with a counter for new ones.
 */
#include "foundation/scene/PersistentIdRegistry.h"

#include <algorithm>

#include "engine/scene/Scene.h"
#include "foundation/scene/OrderedBehaviour.h"

namespace Common::Determinism {

int PersistentIdRegistry::VerifyOrGetNewId(OrderedBehaviour& component, int requestedId) {
    if (component.Object().GetScene().Path().empty()) return -1;
    const auto found = m_AllIds.find(requestedId);
    if (found != m_AllIds.end() && found->second == &component) return requestedId;
    const bool isFree = requestedId >= 0 && found == m_AllIds.end();
    // With m_NextId at 5, a free request for 9 gets 9 and raises the counter to 10; another
    // component asking for 9 then gets 10.
    const int id = isFree ? requestedId : m_NextId;
    m_AllIds[id] = &component;
    m_NextId = std::max(m_NextId, id + 1);
    if (m_AllIds.size() > m_CleanupThreshold) {
        std::erase_if(m_AllIds, [](const auto& entry) { return !entry.second; });
        // With 1001 live entries the limit becomes 2002, so the scan doesn't repeat for each new
        // id.
        m_CleanupThreshold = std::max(m_CleanupThreshold, 2 * m_AllIds.size());
    }
    return id;
}

void PersistentIdRegistry::Clear() {
    m_AllIds.clear();
    m_NextId = 0;
}

}  // namespace Common::Determinism
