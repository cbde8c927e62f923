#pragma once

#include "engine/content/Fields.h"

namespace KeloPhysics {

// How rough a surface is. Its bounciness has no effect, because contacts never bounce.
struct SurfaceMaterial {
    FIELDS(SurfaceMaterial)
    float friction = 0.4f;
    float bounciness = 0.0f;
};

}  // namespace KeloPhysics
