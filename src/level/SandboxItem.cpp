#include "level/SandboxItem.h"

#include "engine/Collider.h"
#include "engine/FieldValues.h"
#include "level/SandboxItems.h"

FIELDS_OF(SandboxItem, m_Type, m_Colliders)

void SandboxItem::Enabled() {
    SandboxItems::m_Items.push_back(this);
}
void SandboxItem::Disabled() {
    std::erase(SandboxItems::m_Items, this);
}
