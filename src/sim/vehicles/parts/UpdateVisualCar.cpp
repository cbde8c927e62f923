/*
 * Copies poses in world space after the frame's normal updates; null entries and those without a
 * partner are skipped.
 */
#include "sim/vehicles/parts/UpdateVisualCar.h"

#include "engine/content/FieldValues.h"
#include "level/SandboxItemUtils.h"

FIELDS_OF(UpdateVisualCar, sources, targets)

void UpdateVisualCar::LateUpdate() {
    for (size_t i = 0; i < targets.size() && i < sources.size(); i++) {
        if (!sources[i] || !targets[i]) continue;
        const engine::Transform& source = sources[i]->transform;
        targets[i]->transform.SetPositionAndRotation(source.Position(), source.Rotation());
        // The pose contains no scale, so mirroring is passed on separately.
        SandboxItemUtils::SetMirrored(targets[i], source.LocalScale().x < 0.0f);
    }
}
