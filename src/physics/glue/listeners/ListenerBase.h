#pragma once

#include "engine/scene/Component.h"

namespace Kelo::Physics::Scene {

// While it is enabled, it hears the world through each listener interface that its class implements: those
// of the world, nodes, edges, edge breaks and shapes.
class ListenerBase : public engine::Component {
    FIELDS(ListenerBase)
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Kelo::Physics::Scene
