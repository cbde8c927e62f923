/*
 * Connects the fields of WorldObject with those of its base.
 */
#include "physics/world/WorldObject.h"

#include "engine/content/FieldValues.h"

namespace KeloPhysics {

FIELDS_OF_DERIVED(WorldObject, Common::Determinism::OrderedBehaviour)

}  // namespace KeloPhysics
