/*
 * Registers an empty field list, as only the component's position counts.
 */
#include "physics/bodies/CenterOfMassModifier.h"

#include "engine/content/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF(CenterOfMassModifier)

}  // namespace KeloPhysics
