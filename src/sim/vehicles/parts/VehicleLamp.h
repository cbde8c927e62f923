#pragma once

#include "engine/scene/Component.h"

// A lamp of a vehicle. It lights nothing; its light is a sprite on the same object: a glow around the bulb,
// or a beam.
class VehicleLamp : public engine::Component {
    FIELDS(VehicleLamp)

    enum class Kind { Point, Spot };
    Kind m_Kind = Kind::Point;

    float Intensity() const;  // alpha of the sprite
    void SetIntensity(float intensity);
};
