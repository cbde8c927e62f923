#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {

// Moves the centre of mass of a rigid body to the position of this component's object, which is the body's
// object or one below it. A body without this component gets its centre of mass from its shapes.
class CenterOfMassModifier : public engine::Component {
    FIELDS(CenterOfMassModifier)
};

}  // namespace KeloPhysics
