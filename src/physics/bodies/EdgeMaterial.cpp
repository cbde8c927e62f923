/*
 * Lists the fields of both structs. The header only declares SurfaceMaterial, to which
 * physicsMaterial points, so its full definition is included here.
 */
#include "physics/bodies/EdgeMaterial.h"

#include "engine/content/FieldValues.h"
#include "physics/math/shapes/SurfaceMaterial.h"

namespace KeloPhysics {

FIELDS_OF(AlternativeMassSettings, isInitialized, massPerMeter)
FIELDS_OF(EdgeMaterial, strength, isRope, baseMass, massPerMeter, enableCollision, collisionRadius,
          physicsMaterial, color, isSpring, springConstant, dampingConstant, isDebris, isPin,
          alternativeMassSettings)

}  // namespace KeloPhysics
