#pragma once

#include "physics/debug/LoggingWorldObject.h"

namespace KeloPhysics {

class World;

// Acts on the world in every step: a vehicle's drive, a rope.
class Action : public LoggingWorldObject {
    FIELDS(Action)
    World* world = nullptr;
    int16_t worldIdx = -1;  // its place in the world's list

    void Enabled() override;
    void Disabled() override;

    bool isAddedToWorld() const { return worldIdx >= 0; }
    virtual void SetWorldAndIndex(World* newWorld, int index);
    virtual void OnAddedToWorld() {}
    virtual void Execute() {}      // before the step is solved
    virtual void LateExecute() {}  // when its results are in place
};

}  // namespace KeloPhysics
