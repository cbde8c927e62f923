#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {

// Moves the centre of mass of a rigid body to where this component's object stands, at or below that of the
// body. Without one, the centre follows from the body's shapes.
class CenterOfMassModifier : public engine::Component {
    FIELDS(CenterOfMassModifier)
};

}  // namespace KeloPhysics
