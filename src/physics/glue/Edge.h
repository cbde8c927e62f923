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

// The scene's side of a bridge member: names its two nodes and what it is made of, and draws itself between
// them. The world makes its handle.
class Edge : public LoggingWorldObject {
    FIELDS(Edge)
    bool enableHydraulics = false;  // it is a piston
    Kelo::Physics::HydraulicsDefinition hydraulicsDefine;
    float freeLengthOverride = -1.0f;  // below 0: at rest as long as its nodes are apart
    Kelo::Physics::EdgePtr handle;     // while it is in the world
    engine::Ref<Node> node0;
    Part partOn0 = Part::A;
    engine::Ref<Node> node1;
    Part partOn1 = Part::A;
    CollisionGroup collisionGroup = CollisionGroup::Bridge;
    Layer layer{};
    std::shared_ptr<const EdgeMaterial> material;
    bool isTemporaryPin = false;             // holds the parts of a split joint together
    bool doNotDestroy = false;               // its object survives the next removal of the handle
    bool areNodesReversedInPhysics = false;  // the world turned it round before it joined

    float lastStress = 0.0f;  // what it showed before it lost its handle

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void InitBeforeStart(Node& newNode0, Node& newNode1);
    Part GetPartOnNode(const Node& n) const { return &n == node0.Get() ? partOn0 : partOn1; }
    void SetPartOnNode_Once(Node& n, Part newPart);
    // Moves one end to another node.
    void ReplaceNodePart(Node& oldNode, NodePart newNodePart);
    void SwapNodes();

    Kelo::Physics::ShapeDefinition CreateShapeDefinition(const Kelo::Physics::EdgeHandle& edgeHandle) const;
    void UpdateRendererMaterial();
    void LateUpdate_Manual(bool showEdges);  // draws it; called for each picture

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
    // By the higher of its nodes, then by the other one.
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

    engine::Ref<engine::MeshRenderer> m_Line;  // a beam of one unit below its object
    engine::Color m_BaseColor;                 // without stress
    engine::Color m_BaseEmission;
};

}  // namespace KeloPhysics
