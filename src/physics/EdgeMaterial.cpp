/*
 * Lists the fields of both material structs by name; alternativeMassSettings nests the first
 * struct in the second, so both need a list.
 */
#include "physics/EdgeMaterial.h"

#include "engine/FieldValues.h"
#include "physics/math/SurfaceMaterial.h"

namespace KeloPhysics {

FIELDS_OF(AlternativeMassSettings, isInitialized, massPerMeter)
FIELDS_OF(EdgeMaterial, strength, isRope, baseMass, massPerMeter, enableCollision, collisionRadius,
          physicsMaterial, color, isSpring, springConstant, dampingConstant, isDebris, isPin,
          alternativeMassSettings)

}  // namespace KeloPhysics
