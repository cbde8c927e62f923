/*
 * Adds a collider to Picking when enabled, after giving it a fresh serial number, and removes it
 * when disabled.
 */
#include "engine/picking/Collider.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/Picking.h"

namespace engine {

FIELDS_OF(Collider, m_IsTrigger)

void Collider::Enabled() {
    static uint64_t lastSerial = 0;
    m_Serial = ++lastSerial;
    Picking::Add(*this);
}
void Collider::Disabled() {
    Picking::Remove(*this);
}

}  // namespace engine
