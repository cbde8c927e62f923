#pragma once

#include "engine/scene/Component.h"

// Base class of components that draw debug lines in every frame, even while no physics step runs. Lines
// queued in OnDrawGizmos appear in that frame only, and are in the scene's coordinates.
class Gizmo : public engine::Component {
  public:
    virtual void OnDrawGizmos() = 0;
};
