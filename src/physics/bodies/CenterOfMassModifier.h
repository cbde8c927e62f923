#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {

// Below a rigid body: where it stands is the body's centre of mass.
class CenterOfMassModifier : public engine::Component {
    FIELDS(CenterOfMassModifier)
};

}  // namespace KeloPhysics
