#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {

// Sets time to its normal speed, for scenes that are opened after one that had stopped time.
class KeloPhysicsDemoInit : public engine::Component {
    FIELDS(KeloPhysicsDemoInit)
    void Started() override;
};

}  // namespace KeloPhysics
