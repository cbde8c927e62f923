#include "game/Main.h"

#include "engine/content/FieldValues.h"
#include "physics/world/World.h"

FIELDS_OF(Main, m_World)

void Main::Created() {
    m_Instance = this;
    if (!m_World) m_World = Object().GetBelow<KeloPhysics::World>(true);
}
