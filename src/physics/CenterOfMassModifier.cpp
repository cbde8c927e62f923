/*
 * Applies the FIELDS_OF macro to CenterOfMassModifier, inside the KeloPhysics namespace.
 */
#include "physics/CenterOfMassModifier.h"

#include "engine/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF(CenterOfMassModifier)

}  // namespace KeloPhysics
