/*
 * Places the object at a fixed offset from its target in each LateUpdate; without a target it
 * stays put.
 */
#include "ui/widgets/KeepOffsetFromTarget.h"

#include "engine/content/FieldValues.h"

void KeepOffsetFromTarget::Started() {
    // Replaces the offset from the content: 5 with the target at 3 gives 2.
    if (target && autoInitializeOffset)
        offsetFromTarget = GetTransform().Position() - target->transform.Position();
}

void KeepOffsetFromTarget::LateUpdate() {
    if (target) GetTransform().SetPosition(target->transform.Position() + offsetFromTarget);
}

FIELDS_OF(KeepOffsetFromTarget, autoInitializeOffset, offsetFromTarget, Optional, target)
