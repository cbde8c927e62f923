/*
 * Registers colliders for picking while they are enabled.
 */
#include "engine/Collider.h"

#include "engine/FieldValues.h"
#include "engine/Picking.h"

namespace engine {

FIELDS_OF(Collider, m_IsTrigger)

void Collider::Enabled() {
    static uint64_t lastSerial = 0;
    // Every enabling takes a new number, so a collider that is enabled again ranks after all
    // earlier ones.
    m_Serial = ++lastSerial;
    Picking::Add(*this);
}
void Collider::Disabled() {
    Picking::Remove(*this);
}

}  // namespace engine
