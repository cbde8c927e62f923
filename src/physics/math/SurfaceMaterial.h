#pragma once

namespace KeloPhysics {

// What a surface does to a contact.
struct SurfaceMaterial {
    float friction = 0.4f;
    float bounciness = 0.0f;
};

}  // namespace KeloPhysics
