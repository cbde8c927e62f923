#pragma once

#include "engine/scene/Component.h"

// Shows something in every picture, also while no step runs. The lines that it queues in this call are for
// that picture alone, and in the scene's coordinates.
class Gizmo : public engine::Component {
  public:
    virtual void OnDrawGizmos() = 0;
};
