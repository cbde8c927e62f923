#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeEdgeProxy.h"

class BridgeEdge;
class BridgeJoint;
namespace engine {
struct Ray;
class SceneObject;
}  // namespace engine
namespace KeloPhysics {
class Edge;
}

// The registry of all edges. The list is in the order of creation (see CreationOrder.h), on which the results
// of the physics depend.
class BridgeEdges {
  public:
    static constexpr float DEFAULT_SPRINGS_DISAPPEAR_ORTHOGRAPHIC_SIZE = 50.0f;
    static constexpr int MAX_RAYCAST_HITS = 32;

    static inline LevelScoped<std::vector<BridgeEdge*>> m_Edges{};
    // Springs are drawn as straight beams while the camera's orthographic size is larger than this.
    static inline float m_SpringsDisappearOrthographicSize = DEFAULT_SPRINGS_DISAPPEAR_ORTHOGRAPHIC_SIZE;

    static void Init();
    static void UpdateManual();
    static void UpdateManualOutsideSim();
    static void HighlightEdgesWhenMouseOverJointSelector();
    static void UpdateTransforms();

    static BridgeEdge* CreateEdge(BridgeJoint* jointA, BridgeJoint* jointB, BridgeMaterialType materialType,
                                  std::string_view guid, KeloPhysics::Edge* physicsEdge);
    // Creates an edge as the player draws it: hydraulics get a piston, springs a coil.
    static BridgeEdge* CreateEdgeWithPistonOrSpring(BridgeJoint* jointA, BridgeJoint* jointB,
                                                    BridgeMaterialType materialType);
    static BridgeEdge* CreateEdgeFromProxy(const BridgeEdgeProxy& proxy);
    static BridgeEdgeProxy MakeProxy(const BridgeEdge& edge);
    static std::vector<BridgeEdgeProxy> Serialize();
    static void Deserialize(const std::vector<BridgeEdgeProxy>& proxies);

    static BridgeEdge* FindByGuid(std::string_view guid);
    static BridgeEdge* FindByPhysicsEdge(const KeloPhysics::Edge* edge);
    static BridgeEdge* FindEnabledEdgeByJoints(const BridgeJoint* a, const BridgeJoint* b,
                                               BridgeMaterialType type);
    static BridgeEdge* FindDisabledEdgeByJoints(const BridgeJoint* a, const BridgeJoint* b,
                                                BridgeMaterialType type);
    static BridgeEdge* FindEnabledEdgeByJointGuids(std::string_view a, std::string_view b,
                                                   BridgeMaterialType type);
    static BridgeEdge* FindDisabledEdgeByJointGuids(std::string_view a, std::string_view b,
                                                    BridgeMaterialType type);
    // The active edge between the joints, of any material.
    static BridgeEdge* GetEdgeFromJoints(const BridgeJoint* a, const BridgeJoint* b);
    static bool EdgesAreDuplicated(const BridgeEdge& a, const BridgeEdge& b);
    static bool EdgeIsConnectedToJoint(const BridgeJoint* joint);
    static std::vector<BridgeEdge*> GetEdgesConnectedToJoint(const BridgeJoint* joint);
    static int GetNumEdgesConnectedToJoint(const BridgeJoint* joint);
    static int GetNumActiveEdges();

    static void DestroyAll();
    static void DestroyInactiveEdges();
    static void DestroyEdgesConnectedToJoint(const BridgeJoint* joint);
    // For levels without the hydraulics controller, in which split joints have only two parts: moves edges
    // from part C to part B.
    static void ClampJointSelectorsToTwoWay();
    static void HideJointSelectorUI();
    static void EnableJointCaps();
    static void UnHightlightAllEdges();
    static void DebugDisplayStrengths();
    static engine::SceneObject& GetEdgesContainerTransform();
    static void RemoveFromDictionary(BridgeEdge& edge);
    static void AddToSimulation();

    // The colors of edges, in StressColors.cpp. SetOriginalColor shows each material's own color,
    // SetStressColor the current stress. SetDefaultColors prepares for the player's choice: in a run with the
    // stress view, all edges get the color of no stress, otherwise their own.
    static void SetStressColor();
    static void SetDefaultColors();
    static void SetOriginalColor();
    static void SetHydraulicsSleeveColor(engine::Color color);
    static void SetHydraulicsPistonColor(engine::Color color);
    static void SetSpringColorCoil(engine::Color color);
    static void SetSpringColorInterior(engine::Color color);

    // Checks for the building tools, in BridgeEdgesPlacement.cpp.
    static bool IsValidEdgeLength(float length, float min, float max);
    // Whether the rules allow such an edge and the budget suffices. `existingEdge` is ignored.
    static bool CanFormEdgeBetweenJoints(const BridgeEdge* existingEdge, const BridgeJoint* a,
                                         const BridgeJoint* b, BridgeMaterialType materialType);
    static bool EdgeLocationOverlapsBlockingPolygonShape(engine::Vector3 a, engine::Vector3 b,
                                                         BridgeMaterialType materialType,
                                                         float collisionRadius);
    // Ignores ropes and cables, and all edges at the two joints.
    static bool LineSegmentCrossesSolidEdge(engine::Vector3 start, engine::Vector3 end,
                                            const BridgeJoint* fromJoint, const BridgeJoint* toJoint);
    // The edge that the player points at, or null. If several overlap under the mouse, the one whose middle
    // is nearest.
    static BridgeEdge* GetClosestEdgeIntersectingScreenPos(engine::Vector2 screenPos);
    static BridgeEdge* GetEdgeUnderRay(const engine::Ray& ray);   // the first one that the ray hits, or null
    static BridgeEdge* GetClosestEdgeToPos(engine::Vector3 pos);  // at any distance
    static std::vector<BridgeEdge*> CollectEdgesInRect(const engine::Rect& rect);

  private:
    static inline LevelScoped<std::unordered_map<std::string, BridgeEdge*>> m_EdgeDictionary{};
    static inline engine::Ref<engine::SceneObject> m_EdgesContainer;
};
