#pragma once

#include "physics/debug/LoggingWorldObject.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

class Node;
class Rigidbody;
class World;
struct DynamicAnchorState;

// Pins a joint of the bridge to the rigid body on this component's object, so that the bridge hangs on
// something that moves. The component is in the world while the joint and the body are.
class DynamicAnchorJoint : public LoggingWorldObject {
    FIELDS(DynamicAnchorJoint)
    engine::Ref<Node> connectedNode;
    // How much of an error is corrected, as a share of what the solver's settings say.
    float stiffness = 1.0f;
    float damping = 1.0f;
    bool drawGizmos = false;
    bool debug_dontUseAveragedPivot = true;  // see DynamicAnchorState

    World* world = nullptr;
    int16_t worldIdx = -1;  // the index in the world's list of dynamicAnchorJoints; -1 outside the world

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Rigidbody* body() const { return m_Body; }
    // The body and the node while the component is in the world. Even destroyed ones can be read then.
    Rigidbody* body0 = nullptr;
    Kelo::Physics::NodePtr node1;
    bool isAddedToWorld() const { return worldIdx >= 0; }
    void SetWorldAndIndex(World* newWorld, int index);
    // What the solver knows of this anchor. May only be called while the component is in the world.
    DynamicAnchorState& state() const;

    // Called when the component joins the world: pins the node to the spot of the body where the node is now.
    void CalcAnchorAndPivot();
    void PrepForSolving(const Kelo::Physics::SolverSettings& settings);

  private:
    engine::Ref<Rigidbody> m_Body;
};

}  // namespace KeloPhysics
