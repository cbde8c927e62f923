/*
 * Lists friction and bounciness as the fields of SurfaceMaterial for FIELDS_OF.
 */
#include "physics/math/shapes/SurfaceMaterial.h"

#include "engine/content/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF(SurfaceMaterial, friction, bounciness)

}  // namespace KeloPhysics
