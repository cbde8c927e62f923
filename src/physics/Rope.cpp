/*
 * Lists visualize as a field of Rope, on top of Action's fields.
 */
#include "physics/Rope.h"
#include "engine/FieldValues.h"
#include "physics/glue/Edge.h"
FIELDS_OF_DERIVED(KeloPhysics::Rope, KeloPhysics::Action, visualize)
std::vector<Kelo::Math::Vec2> KeloPhysics::Rope::ComputeNodePositions() const { return {}; }
