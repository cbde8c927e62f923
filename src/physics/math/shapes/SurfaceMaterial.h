#pragma once

#include "engine/content/Fields.h"

namespace KeloPhysics {

// What a surface does to a contact.
struct SurfaceMaterial {
    FIELDS(SurfaceMaterial)
    float friction = 0.4f;
    float bounciness = 0.0f;
};

}  // namespace KeloPhysics
