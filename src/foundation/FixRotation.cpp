/*
 * Sets the transform's angle to its own current value in each fixed step.
 */
#include "foundation/FixRotation.h"

#include "engine/FieldValues.h"

FIELDS_OF(FixRotation)

void FixRotation::FixedUpdate() {
    GetTransform().SetAngle(GetTransform().Angle());
}
