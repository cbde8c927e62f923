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

// Ties two rigid bodies together: the one on the joint's own object, or on the nearest object above it, and
// the connected body. Without a connected body, the first one is tied to a fixed point of the world. A joint
// is in the world while its bodies are.
class Joint : public LoggingWorldObject {
    FIELDS(Joint)
    engine::Ref<Rigidbody> connectedBody;
    // Work out one anchor from the other when the joint joins the world. If both are set,
    // autoConfigureThisAnchor counts.
    bool autoConfigureConnectedAnchor = true;
    bool autoConfigureThisAnchor = false;
    // Where the bodies are joined, in the frame of each body's object. Without a connected body,
    // `connectedAnchor` is in world coordinates.
    Kelo::Math::Vec2 anchor;
    Kelo::Math::Vec2 connectedAnchor;

    World* world = nullptr;
    int16_t worldIdx = -1;  // the index in the world's list of joints; -1 outside the world

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Rigidbody* body() const { return m_Body; }
    // Both bodies while the joint is in the world. Even destroyed bodies can be read then, because the world
    // keeps them until its next step.
    Rigidbody* body0 = nullptr;
    Rigidbody* body1 = nullptr;  // null when body0 is tied to the world itself
    bool isAddedToWorld() const { return worldIdx >= 0; }
    virtual void SetWorldAndIndex(World* newWorld, int index);
    // What the solver knows of the joint. May only be called while the joint is in the world.
    WheelJointState& state() const;

    // Works out `connectedAnchor` from `anchor`, or with `reverse`, `anchor` from `connectedAnchor`.
    void CalcConnectedAnchor(bool reverse);
    // Tells the solver where the anchors are, measured from the centres of mass.
    void CalcPivots();
    // For an editor, outside a run: works out `anchor` from `connectedAnchor`.
    void InitThisAnchor();

    // Called before each solve, to hand the settings and the state of the bodies to the solver.
    virtual void PrepForSolving(const Kelo::Physics::SolverSettings& settings) = 0;

  private:
    engine::Ref<Rigidbody> m_Body;
};

}  // namespace KeloPhysics
