/*
 * Counts down in fixed steps; a start value of zero stops time on the first one.
 */
#include "dev/controls/TimeTillPause.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"

FIELDS_OF(TimeTillPause, timeTillPause)

void TimeTillPause::FixedUpdate() {
    timeTillPause -= engine::Time::FixedStep;
    if (timeTillPause > 0.0f) return;
    engine::Time::SetScale(0.0f);
    Destroy();
}
