#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {

// Lets time run in a scene that comes after one which had stopped it.
class KeloPhysicsDemoInit : public engine::Component {
    FIELDS(KeloPhysicsDemoInit)
    void Started() override;
};

}  // namespace KeloPhysics
