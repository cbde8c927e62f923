#pragma once

#include "physics/debug/LoggingWorldObject.h"

namespace KeloPhysics {

class World;

// Something that has a turn in every step of the world, such as the drive of a vehicle or the look of a rope.
class Action : public LoggingWorldObject {
    FIELDS(Action)
    World* world = nullptr;
    int16_t worldIdx = -1;  // the index in the world's list of actions; -1 outside the world

    void Enabled() override;
    void Disabled() override;

    bool isAddedToWorld() const { return worldIdx >= 0; }
    virtual void SetWorldAndIndex(World* newWorld, int index);
    virtual void OnAddedToWorld() {}
    virtual void Execute() {}      // called before a step is solved
    virtual void LateExecute() {}  // called after a step was solved, when everything has its new position
};

}  // namespace KeloPhysics
