/*
 * Keeps the enabled skies in the order in which they were enabled, so that the next one takes over
 * when the front one is disabled.
 */
#include "engine/render/Sky.h"

#include "engine/content/FieldValues.h"

namespace engine {
namespace {

std::vector<Sky*>& Skies() {
    static std::vector<Sky*> skies;
    return skies;
}

}  // namespace

FIELDS_OF(Sky, m_Look, m_Light, m_InMist, m_Grounded, m_Sinking, m_IsDrawn)

void Sky::Enabled() {
    Skies().push_back(this);
}
void Sky::Disabled() {
    std::erase(Skies(), this);
}

const Sky& Sky::Current() {
    static const Sky clearMorning;
    return Skies().empty() ? clearMorning : *Skies().front();
}

}  // namespace engine
