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

// Holds all that is simulated and moves it on, one fixed step at a time. There is one in the scene.
//
// Components (nodes, edges, bodies, joints, actions) ask to join and leave when they are switched on and off;
// the world does it at the start of its next step, in an order of its own. Handles join and leave at once.
class World final : public Common::Class::SingletonBehaviour<World>, public WorldRecords {
    FIELDS(World)
    using EdgePtr = Kelo::Physics::EdgePtr;
    using NodePtr = Kelo::Physics::NodePtr;
    using EdgeHandle = Kelo::Physics::EdgeHandle;
    using NodeHandle = Kelo::Physics::NodeHandle;

    static constexpr int m_PhysicsEngineVersion = 1;
    static constexpr float default_broadphaseHalfSize = 307.67f;
    static constexpr size_t MaxMembers = 32768;  // of each kind: their places are 16-bit numbers

    // The shipped settings. The step works on the copy in `settings`.
    std::shared_ptr<const Kelo::Physics::SolverSettings> solverSettings;
    // Dynamic members that leave this box are frozen.
    Kelo::Math::Bounds2 bounds{{}, Kelo::Math::Vec2::one*(2.0f * default_broadphaseHalfSize)};
    bool isPlaying = true;  // steps itself; the game does that instead
    int fastForwardToFrame = 0;
    bool showNodes = true;
    bool showEdges = true;
    bool runValidationChecksEveryFrame = engine::AreAssertionsOn;
    bool updateNodePositionsFromEditor = true;  // nodes follow objects that were moved in the scene
    bool debug_freezeVehicleAfterFlip = false;
    bool useAlternativeStrengthSettings = false;
    bool onlyDisableShapesInsteadOfRemovingThem = true;
    bool fixEdgeDirectionality = true;

    // Each is called in the order in which they registered. None may change its own list from within a call.
    std::vector<Kelo::Physics::INodeListener*> nodeListeners;
    std::vector<Kelo::Physics::IEdgeListener*> edgeListeners;
    std::vector<Kelo::Physics::IEdgeBreakListener*> edgeBreakListeners;
    std::vector<Kelo::Physics::IShapeListener*> shapeListeners;
    std::vector<IActionListener*> actionListeners;
    std::vector<IWorldListener*> worldListeners;
    std::vector<IStepListener*> stepListeners;
    void (*afterNextStep)() = nullptr;  // called once, when the step that is running or next has ended
    std::vector<Kelo::Physics::IHydraulicListener*> hydraulicListeners;
    // There while they are enabled.
    Kelo::Physics::Scene::CollisionLayerManager* layerManager = nullptr;
    Kelo::Physics::HydraulicController* hydraulicController = nullptr;

    // Destroyed members stay until the next step.
    std::vector<engine::Keep<Rigidbody>> bodies;
    std::vector<engine::Keep<DynamicAnchorJoint>> dynamicAnchorJoints;
    std::vector<engine::Keep<Joint>> joints;
    std::vector<engine::Keep<Action>> actions;
    std::vector<std::shared_ptr<Kelo::Physics::FastAabbTrigger>> fastTriggers;

    std::unique_ptr<Collide> collide;  // none once the world is destroyed
    std::unique_ptr<PersistentCollisionCache> persistentCache;

    float timeElapsed = 0.0f;  // simulated since the last clear
    int frameCount = 0;
    float lastFixedUpdateTime = 0.0f;
    // The highest load of an edge in the last step, as a share of what breaks it; 1 when one broke. The
    // smoothed one falls by 1 in a second.
    float maxMomentaryStressNormalized = 0.0f;
    float maxMomentaryStressNormalizedSmoothed = 0.0f;

    World();
    ~World() override;
    void Created() override;
    void Started() override;
    void FixedUpdate() override;
    void LateUpdate() override;
    void Destroyed() override;

    // One step.
    void FixedUpdate_Manual();
    // Empties the world between two runs.
    void Clear();
    // For who changed the settings or a material while the game runs.
    void OnValidate();
    // Queues the bounds as debug lines, while anything is shown.
    void DrawGizmos() const;

    Kelo::Math::Bounds2 BroadphaseRegion() const;  // the bounds, with room for what is leaving them

    // How far the picture is between the last step and the next.
    float currentFractionOfFixedFrame() const;
    Kelo::Math::Vec2 SmoothNodePosition(int nodeIdx, float fraction) const;
    static float timeElapsedSafe();  // 0 without a world

    // What components asked for since the last step.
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

    // Handles. Adding is refused, with no change, when the world is full.
    bool AddNode(const NodePtr& node);
    void RemoveNode(NodePtr node);  // its edges leave with it
    static EdgePtr CreateEdgeHandle_Full(Edge& edge);
    static EdgePtr CreateEdge_Inner(const NodePtr& node0, const NodePtr& node1,
                                    const Kelo::Physics::EdgeDefinition& define);
    bool AddEdge(const EdgePtr& edge, bool recalcLength);
    void RemoveEdge(EdgePtr edge) override;
    // An edge that stays in the world starts over as another one. Its nodes are the caller's business.
    void ReCreateEdge_InWorld_CopyPasted(EdgeHandle& edge, NodeHandle& node0, NodeHandle& node1,
                                         const Kelo::Physics::EdgeDefinition& define);

    // The parts of a joint that carry something, in ascending order.
    static std::vector<Part> GetNodeParts(const Node& node);

    // Tell the listeners of a shape that changed in place.
    void ModifyShapeOfNode(NodeHandle& node);
    void ModifyShapeOfEdge(EdgeHandle& edge);
    // For who takes a node out for good: its edges are destroyed with it.
    void RemoveAndDestroyNode(const NodePtr& node);

    // Trigger boxes join at once and stay until the world is cleared.
    bool AddFastTrigger(const std::shared_ptr<Kelo::Physics::FastAabbTrigger>& t);
    void RemoveFastTrigger(Kelo::Physics::FastAabbTrigger& t);
    void AddShapeOfFastTrigger(Kelo::Physics::FastAabbTrigger& t);
    void RemoveShapeOfFastTrigger(Kelo::Physics::FastAabbTrigger& t);

    // An edge that gives way: all who listen for breaks are asked, and it goes if all of them agree.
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

    // The stages of a step.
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
    std::vector<EdgePtr> m_EdgesToRefresh;
};

}  // namespace KeloPhysics
