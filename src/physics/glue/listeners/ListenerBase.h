#pragma once

#include "engine/scene/Component.h"

namespace Kelo::Physics::Scene {

// The base of components that listen to the world while they are enabled. A derived class only has to
// implement the interfaces that it wants: IWorldListener, INodeListener, IEdgeListener, IEdgeBreakListener or
// IShapeListener.
class ListenerBase : public engine::Component {
    FIELDS(ListenerBase)
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Kelo::Physics::Scene
