#pragma once

#include "engine/scene/Component.h"

// A lamp is painted, by the sprite on its object: a glow around the bulb, or a beam.
class VehicleLamp : public engine::Component {
    FIELDS(VehicleLamp)

    enum class Kind { Point, Spot };
    Kind m_Kind = Kind::Point;

    float Intensity() const;  // how much the sprite covers
    void SetIntensity(float intensity);
};
