/*
 * Keeps a lamp's brightness in the alpha of its object's sprite, limited to 0 to 1; without a
 * sprite it reads 0 and ignores changes.
 */
#include "sim/vehicles/parts/VehicleLamp.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/SpriteRenderer.h"

FIELDS_OF(VehicleLamp, m_Kind)

float VehicleLamp::Intensity() const {
    const auto* sprite = Object().Get<engine::SpriteRenderer>();
    return sprite ? sprite->m_Color.a : 0.0f;
}

void VehicleLamp::SetIntensity(float intensity) {
    if (auto* sprite = Object().Get<engine::SpriteRenderer>()) sprite->m_Color.a = engine::Clamp01(intensity);
}
