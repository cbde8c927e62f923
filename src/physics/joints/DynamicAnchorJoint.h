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

// Pins a bridge node to the rigid body on its own object. It is in the world while both are.
class DynamicAnchorJoint : public LoggingWorldObject {
    FIELDS(DynamicAnchorJoint)
    engine::Ref<Node> connectedNode;
    float stiffness = 1.0f;
    float damping = 1.0f;
    bool drawGizmos = false;
    bool debug_dontUseAveragedPivot = true;

    World* world = nullptr;
    int16_t worldIdx = -1;  // its place in the world's list

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Rigidbody* body() const { return m_Body; }
    // The two that it ties while it is in the world, where they can be read even when they were destroyed.
    Rigidbody* body0 = nullptr;
    Kelo::Physics::NodePtr node1;
    bool isAddedToWorld() const { return worldIdx >= 0; }
    void SetWorldAndIndex(World* newWorld, int index);
    // Its record in the world's array, only while it is there.
    DynamicAnchorState& state() const;

    // Joining the world: where the node stands now is where it is pinned.
    void CalcAnchorAndPivot();
    void PrepForSolving(const Kelo::Physics::SolverSettings& settings);

  private:
    engine::Ref<Rigidbody> m_Body;
};

}  // namespace KeloPhysics
