#pragma once

#include "engine/scene/Component.h"

namespace Kelo::Physics::Scene {

// The base of components that listen to the world while they are enabled. A derived class only has to
// implement the interfaces that it wants: for the world's steps, nodes, edges, breaks of edges, or shapes.
class ListenerBase : public engine::Component {
    FIELDS(ListenerBase)
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Kelo::Physics::Scene
