/*
 * Counts down in fixed physics steps; an initial 0 or less destroys the object in the first one.
 */
#include "foundation/scene/TimeToLive.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"

FIELDS_OF(TimeToLive, timeToLive, useDestroyImmediate)

void TimeToLive::FixedUpdate() {
    timeToLive -= engine::Time::FixedStep;
    if (timeToLive > 0.0f) return;
    if (useDestroyImmediate)
        Object().DestroyNow();
    else
        Object().Destroy();
}
