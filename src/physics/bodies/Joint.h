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
    // Work out one anchor from the other when the joint joins the world. If both are set, the second counts.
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
    // Both bodies while the joint is in the world. Even destroyed ones can be read then, because the world
    // keeps them until its next step.
    Rigidbody* body0 = nullptr;
    Rigidbody* body1 = nullptr;  // none when tied to the world itself
    bool isAddedToWorld() const { return worldIdx >= 0; }
    virtual void SetWorldAndIndex(World* newWorld, int index);
    // What the solver knows of the joint. Only while it is in the world.
    WheelJointState& state() const;

    // From the own anchor, or the own one from the connected one.
    void CalcConnectedAnchor(bool reverse);
    // Tells the solver where the anchors are, measured from the centres of mass.
    void CalcPivots();
    // For an editor, outside a run: the own anchor from the connected one.
    void InitThisAnchor();

    // Called before each solve, to hand the settings and the state of the bodies to the solver.
    virtual void PrepForSolving(const Kelo::Physics::SolverSettings& settings) = 0;

  private:
    engine::Ref<Rigidbody> m_Body;
};

}  // namespace KeloPhysics
