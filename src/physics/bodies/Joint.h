#pragma once

#include "physics/debug/LoggingWorldObject.h"
#include "physics/math/Vec2.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

class Rigidbody;
class World;
struct WheelJointState;

// Ties the body on its own object, or the nearest one above, to another one, or to a fixed point of the
// world. It is in the world while its bodies are.
class Joint : public LoggingWorldObject {
    FIELDS(Joint)
    engine::Ref<Rigidbody> connectedBody;  // none: the world itself
    // Joining the world, one anchor is worked out from the other. The second switch goes first.
    bool autoConfigureConnectedAnchor = true;
    bool autoConfigureThisAnchor = false;
    Kelo::Math::Vec2 anchor;           // in the frame of the own body's object
    Kelo::Math::Vec2 connectedAnchor;  // in that of the other one, or in the world

    World* world = nullptr;
    int16_t worldIdx = -1;  // its place in the world's list

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Rigidbody* body() const { return m_Body; }
    // The two that it ties while it is in the world, where they can be read even when they were destroyed.
    Rigidbody* body0 = nullptr;
    Rigidbody* body1 = nullptr;  // none: the world itself
    bool isAddedToWorld() const { return worldIdx >= 0; }
    virtual void SetWorldAndIndex(World* newWorld, int index);
    // Its record in the world's array, only while it is there.
    WheelJointState& state() const;

    void CalcConnectedAnchor(bool reverse);
    void CalcPivots();
    // An editor's help: the own anchor, from the poses of both objects.
    void InitThisAnchor();

    // Before each solve: writes into the record what has changed.
    virtual void PrepForSolving(const Kelo::Physics::SolverSettings& settings) = 0;

  private:
    engine::Ref<Rigidbody> m_Body;
};

}  // namespace KeloPhysics
