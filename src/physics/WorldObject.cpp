/*
 * Registers WorldObject with no fields beyond those of OrderedBehaviour.
 */
#include "physics/WorldObject.h"

#include "engine/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF_DERIVED(WorldObject, Common::Determinism::OrderedBehaviour)

}  // namespace KeloPhysics
