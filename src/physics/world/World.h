#pragma once

#include <memory>
#include <vector>

#include "engine/core/Assert.h"
#include "foundation/FastList.h"
#include "foundation/scene/SingletonBehaviour.h"
#include "physics/math/Bounds2.h"
#include "physics/world/WorldRecords.h"

namespace Kelo::Physics {
class FastAabbTrigger;
class HydraulicController;
class IEdgeBreakListener;
class IEdgeListener;
class IHydraulicListener;
class INodeListener;
class IShapeListener;
struct EdgeDefinition;
}  // namespace Kelo::Physics

namespace Kelo::Physics::Scene {
class CollisionLayerManager;
}

namespace Kelo::Physics::Solver {
class EdgeSchedule;
}

namespace KeloPhysics {

class Action;
class Collide;
class DynamicAnchorJoint;
class Edge;
class IActionListener;
class IStepListener;
class IWorldListener;
class Joint;
class Node;
class OneAxisSweepAndPrune;
class PersistentCollisionCache;
class Rigidbody;
enum class Part : int8_t;
struct WorldCollisionOutput;

// Holds all that is simulated and moves it on, one fixed step at a time. The scene has one World.
// SolverNode.h explains the units.
//
// Components (nodes, edges, bodies, joints, actions) ask to join and leave when they are enabled and
// disabled. The world adds and removes them at the start of its next step, in an order that doesn't depend on
// who asked first. Handles of nodes and edges, which the simulation also makes by itself, join and leave at
// once.
class World final : public Common::Class::SingletonBehaviour<World>, public WorldRecords {
    FIELDS(World)
    using EdgePtr = Kelo::Physics::EdgePtr;
    using NodePtr = Kelo::Physics::NodePtr;
    using EdgeHandle = Kelo::Physics::EdgeHandle;
    using NodeHandle = Kelo::Physics::NodeHandle;

    static constexpr int m_PhysicsEngineVersion = 1;
    static constexpr float default_broadphaseHalfSize = 307.67f;  // metres from the middle to each side
    static constexpr size_t MaxMembers = 32768;  // of each kind: what the 16-bit indices reach

    // The shipped settings. The step works on the copy in `settings`.
    std::shared_ptr<const Kelo::Physics::SolverSettings> solverSettings;
    // Nodes and bodies that leave this box are frozen.
    Kelo::Math::Bounds2 bounds{{}, Kelo::Math::Vec2::one*(2.0f * default_broadphaseHalfSize)};
    bool isPlaying = true;       // the world steps by itself. The game switches it off and calls each step
    int fastForwardToFrame = 0;  // take steps without a pause until frameCount has reached this
    bool showNodes = true;       // draw nodes and edges for a developer
    bool showEdges = true;
    bool runValidationChecksEveryFrame = engine::AreAssertionsOn;
    bool updateNodePositionsFromEditor = true;  // nodes follow when their scene objects are moved by hand
    bool debug_freezeVehicleAfterFlip = false;
    bool useAlternativeStrengthSettings = false;  // take masses from EdgeMaterial::alternativeMassSettings
    bool onlyDisableShapesInsteadOfRemovingThem = true;  // so that no shape gets another index during a run
    bool fixEdgeDirectionality = true;                   // the first node of an edge is always the lower one

    // Called in the order in which they registered. During a call, a listener may not add itself to its list
    // or remove itself from it.
    std::vector<Kelo::Physics::INodeListener*> nodeListeners;
    std::vector<Kelo::Physics::IEdgeListener*> edgeListeners;
    std::vector<Kelo::Physics::IEdgeBreakListener*> edgeBreakListeners;
    std::vector<Kelo::Physics::IShapeListener*> shapeListeners;
    std::vector<IActionListener*> actionListeners;
    std::vector<IWorldListener*> worldListeners;
    std::vector<IStepListener*> stepListeners;
    void (*afterNextStep)() = nullptr;  // called once, at the end of the step that runs or comes next
    std::vector<Kelo::Physics::IHydraulicListener*> hydraulicListeners;
    // The scene's layer manager and hydraulic controller set these pointers while they are enabled.
    Kelo::Physics::Scene::CollisionLayerManager* layerManager = nullptr;
    Kelo::Physics::HydraulicController* hydraulicController = nullptr;

    // What is in the world. Destroyed components stay here until the next step takes them out.
    std::vector<engine::StrongRef<Rigidbody>> bodies;
    std::vector<engine::StrongRef<DynamicAnchorJoint>> dynamicAnchorJoints;
    std::vector<engine::StrongRef<Joint>> joints;
    std::vector<engine::StrongRef<Action>> actions;
    std::vector<std::shared_ptr<Kelo::Physics::FastAabbTrigger>> fastTriggers;

    std::unique_ptr<Collide> collide;  // null once the world is destroyed
    std::unique_ptr<PersistentCollisionCache> persistentCache;

    float timeElapsed = 0.0f;          // seconds simulated since the last Clear
    int frameCount = 0;                // steps simulated since the last Clear
    float lastFixedUpdateTime = 0.0f;  // Time::FixedNow of the last step
    // The highest load of an edge in the last step, as a share of what breaks it; 1 when one broke. The
    // smoothed value rises at once and falls by 1 in a second.
    float maxMomentaryStressNormalized = 0.0f;
    float maxMomentaryStressNormalizedSmoothed = 0.0f;

    World();
    ~World() override;
    void Created() override;
    void Started() override;
    void FixedUpdate() override;
    void LateUpdate() override;
    void Destroyed() override;

    // Simulates one step (WorldStep.cpp).
    void FixedUpdate_Manual();
    // Empties the world between two runs.
    void Clear();
    // To be called when the settings or a material were changed while the game runs.
    void OnValidate();
    // Draws the bounds for a developer.
    void DrawGizmos() const;

    // Where collisions are looked for: the bounds, with room for what is just leaving them.
    Kelo::Math::Bounds2 BroadphaseRegion() const;

    // Frames are drawn more often than the world steps. This is how much of the time between two steps has
    // passed: 0 right after a step, 1 when the next one is due.
    float currentFractionOfFixedFrame() const;
    // Where to draw a node: at 0 where it was before the last step, at 1 where it is now.
    Kelo::Math::Vec2 SmoothNodePosition(int nodeIdx, float fraction) const;
    static float timeElapsedSafe();  // 0 without a world

    // Joining and leaving the world, in WorldMembership.cpp.
    // AddRemoveWorldObjects adds and removes all components that have asked for it since the last call. The
    // functions below do that for single components.
    void AddRemoveWorldObjects();
    void AddNodeImmediately(Node& node);
    void AddNodeHandle_Full(Node& node);
    void RemoveNode(Node& node);
    void AddEdge(Edge& edge);
    void RemoveEdge(Edge& edge);
    void AddBody(Rigidbody& body);
    void RemoveBody(Rigidbody& body);
    void AddDynamicAnchorJoint(DynamicAnchorJoint& joint);
    void RemoveDynamicAnchorJoint(DynamicAnchorJoint& joint);
    void AddJoint(Joint& joint);
    void RemoveJoint(Joint& joint);
    void AddAction(Action& a);
    void RemoveAction(Action& a);

    // Handles join and leave at once. When the world is full, adding returns false and changes nothing.
    bool AddNode(const NodePtr& node);
    void RemoveNode(NodePtr node);  // its edges leave with it
    static EdgePtr CreateEdgeHandle_Full(Edge& edge);
    static EdgePtr CreateEdge_Inner(const NodePtr& node0, const NodePtr& node1,
                                    const Kelo::Physics::EdgeDefinition& define);
    // With `recalcLength`, the edge gets the current distance of its nodes as its length. Returns false if
    // the world is full.
    bool AddEdge(const EdgePtr& edge, bool recalcLength);
    void RemoveEdge(EdgePtr edge) override;
    // Turns an edge into another one without taking it out of the world. The caller has already attached it
    // to the two nodes.
    void ReCreateEdge_InWorld_CopyPasted(EdgeHandle& edge, NodeHandle& node0, NodeHandle& node1,
                                         const Kelo::Physics::EdgeDefinition& define);

    // The parts of a joint to which edges are attached, in ascending order (WorldSplitting.cpp). An anchor
    // always has part A.
    static std::vector<Part> GetNodeParts(const Node& node);

    // Tell the listeners that a shape in the world was changed.
    void ModifyShapeOfNode(NodeHandle& node);
    void ModifyShapeOfEdge(EdgeHandle& edge);
    // Takes a node out for good. Its edges are destroyed with it.
    void RemoveAndDestroyNode(const NodePtr& node);

    // Trigger boxes join at once and stay until the world is cleared.
    bool AddFastTrigger(const std::shared_ptr<Kelo::Physics::FastAabbTrigger>& t);
    void RemoveFastTrigger(Kelo::Physics::FastAabbTrigger& t);
    void AddShapeOfFastTrigger(Kelo::Physics::FastAabbTrigger& t);
    void RemoveShapeOfFastTrigger(Kelo::Physics::FastAabbTrigger& t);

    // Asks all edgeBreakListeners (AskToBreakEdge), and removes the edge if all of them agree
    // (RemoveBrokenEdge).
    void BreakEdge(EdgePtr edge);
    bool AskToBreakEdge(EdgeHandle& edge);
    void RemoveBrokenEdge(EdgePtr edge);

  private:
    void RemoveAll();
    template <class T>
    void ApplyEvents(void (World::*reconcile)(T&));
    void AddRemoveSingleNode(Node& n);
    void AddRemoveSingleEdge(Edge& e);
    void AddRemoveSingleBody(Rigidbody& b);
    void AddRemoveSingleDynamicAnchorJoint(DynamicAnchorJoint& j);
    void AddRemoveSingleJoint(Joint& j);
    void AddRemoveSingleAction(Action& a);
    void FixDirectionOfNewEdges();
    void RemoveJointsOf(const Rigidbody& body);
    void RemoveAnchorsOf(const NodeHandle& node);
    void AddPiston(const Edge& edge);
    void SplitMultiPartNode_IfNeeded(Node& node);
    Node& SplitOff(Node& node, Part part);
    void ReattachEdgeToNewSplitNodes(Edge& edge, Node& originalNode, Node& newNode);
    bool HasRoomForMotion() const;

    void AddShapeOfNode(NodeHandle& node);
    void RemoveShapeOfNode(NodeHandle& node);
    void AddShapeOfEdge(EdgeHandle& edge);
    void RemoveShapeOfEdge(EdgeHandle& edge);

    // The stages of a step, in their order.
    void ProcessDirtyEdges();
    void MoveHydraulics();
    void Step_ResizeAndInitNodeEdgeBody_AndMapEdgesToMotions();
    void FindContacts();
    void Solve();
    void UpdateStress();
    void Step_ExportNodeEdgeBody_AndBreakEdges();
    void RemoveExploded(NodePtr node);
    void FreezeNodesAndRigidbodiesOutsideOfBroadphase();
    void Step_ExportTransformsToShapes();
    void Validate();

    std::unique_ptr<OneAxisSweepAndPrune> m_Broadphase;
    std::unique_ptr<WorldCollisionOutput> m_CollisionOutput;
    std::unique_ptr<Kelo::Physics::Solver::EdgeSchedule> m_EdgeSchedule;
    FastList<int32_t> m_BroadphasePairs;
    FastList<int32_t> m_AabbTriggerPairs;
    std::vector<EdgePtr> m_BrokenEdges;
    std::vector<EdgePtr> m_TakenDirtyEdges;
};

}  // namespace KeloPhysics
