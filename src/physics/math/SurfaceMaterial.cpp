/*
 * Lists friction and bounciness for the engine's FIELDS_OF macro.
 */
#include "physics/math/SurfaceMaterial.h"

#include "engine/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF(SurfaceMaterial, friction, bounciness)

}  // namespace KeloPhysics
