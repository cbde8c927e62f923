/*
 * Rebuilds the rotation from its own angle in each physics step.
 */
#include "foundation/scene/FixRotation.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(FixRotation)

void FixRotation::FixedUpdate() {
    GetTransform().SetAngle(GetTransform().Angle());
}
