#pragma once

#include "engine/math/Color.h"
#include "physics/debug/LoggingWorldObject.h"
#include "physics/joints/Hydraulics.h"
#include "physics/joints/NodePart.h"
#include "physics/world/Definitions.h"

namespace engine {
class MeshRenderer;
}

namespace KeloPhysics {

// A beam, rope, spring or piston of the bridge as a scene object: says which nodes the edge connects, and
// which material it has. The simulation knows only the edge's handle, which the world makes when the edge
// joins.
class Edge : public LoggingWorldObject {
    FIELDS(Edge)
    bool enableHydraulics = false;  // the edge is a piston
    Kelo::Physics::HydraulicsDefinition hydraulicsDefine;
    float freeLengthOverride = -1.0f;  // the length at rest; below 0, the distance of the nodes is taken
    Kelo::Physics::EdgePtr handle;     // null while the edge is outside the world
    engine::Ref<Node> node0;
    Part partOn0 = Part::A;
    engine::Ref<Node> node1;
    Part partOn1 = Part::A;
    CollisionGroup collisionGroup = CollisionGroup::Bridge;
    Layer layer{};
    std::shared_ptr<const EdgeMaterial> material;
    bool isTemporaryPin = false;  // the edge holds the parts of a split joint together
    bool doNotDestroy = false;    // set while the world takes the handle out: the scene object then stays
    bool areNodesReversedInPhysics = false;  // the world swapped the two ends when the edge joined
    float lastStress = 0.0f;                 // the stress to show while the edge has no handle

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void InitBeforeStart(Node& newNode0, Node& newNode1);
    Part GetPartOnNode(const Node& n) const { return &n == node0.Get() ? partOn0 : partOn1; }
    void SetPartOnNode_Once(Node& n, Part newPart);
    // Moves the end that is at the old node to another one.
    void ReplaceNodePart(Node& oldNode, NodePart newNodePart);
    void SwapNodes();

    Kelo::Physics::ShapeDefinition CreateShapeDefinition(const Kelo::Physics::EdgeHandle& edgeHandle) const;
    void UpdateRendererMaterial();
    // Called for each drawn frame: moves the object between the nodes, and shows the edge to a developer if
    // `showEdges` is set.
    void LateUpdate_Manual(bool showEdges);

    bool enableCollision() const;
    float collisionRadius() const;
    bool isAddedToWorld() const;
    float smoothedStressNormalized() const;  // the stress to show
    struct Ends {
        Kelo::Math::Vec2 from, to;
    };
    Ends smoothEnds() const;  // where to draw its nodes between two steps
    Kelo::Math::Vec2 direction_slow() const;
    bool Update_ShouldDestroySelf() const { return !node0 || !node1; }
    // Lower edges come first. Compares the higher nodes of both edges, then the lower ones.
    int CompareTo(const Edge& other) const;

    // Scenes of older versions kept the two ends in these fields.
    uint8_t sVersion = 0;
    NodePart nodePart0;
    NodePart nodePart1;

  private:
    void RegisterWithConnectedNodes();
    void UnregisterWithConnectedNodes();
    void RegisterWithConnectedSceneNodes();
    void UnregisterWithConnectedSceneNodes();
    void DrawLine(float length);

    // The beam that a developer sees. It is one unit long and gets stretched.
    engine::Ref<engine::MeshRenderer> m_Line;
    engine::Color m_BaseColor;  // without stress
    engine::Color m_BaseEmission;
};

}  // namespace KeloPhysics
