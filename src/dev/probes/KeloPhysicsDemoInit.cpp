/*
 * Sets the global time scale to 1 when the component starts.
 */
#include "dev/probes/KeloPhysicsDemoInit.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"

namespace KeloPhysics {

FIELDS_OF(KeloPhysicsDemoInit)

void KeloPhysicsDemoInit::Started() {
    engine::Time::SetScale(1.0f);
}

}  // namespace KeloPhysics
