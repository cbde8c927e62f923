#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeJointProxy.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;
class BridgeJointFlash;
namespace engine {
class SceneObject;
}

// The registry of all joints, anchors included. The list is in the order of creation (see CreationOrder.h),
// on which the results of the physics depend.
class BridgeJoints {
  public:
    static constexpr float MAX_EDGES_PER_JOINT = 32;
    static constexpr float COINCIDENT_DISTANCE = 0.001f;  // joints that are closer count as in the same place

    // Joints remove themselves when they are destroyed, so these pointers are always valid.
    static inline LevelScoped<std::vector<BridgeJoint*>> m_Joints{};
    static inline LevelScoped<std::vector<BridgeJointFlash*>> m_FlashingJoints{};
    static inline LevelScoped<std::unordered_map<std::string, BridgeJoint*>> m_JointDictionary{};

    static BridgeJoint* CreateJoint(engine::Vector3 position, std::string_view guid);
    static BridgeJoint* CreateAnchor(engine::Vector3 position, std::string_view guid);
    static BridgeJoint* CreateDebris(engine::Vector3 position);
    static BridgeJoint* CreateJointFromProxy(const BridgeJointProxy& proxy);
    static BridgeJointProxy MakeProxy(const BridgeJoint& joint);
    static BridgeJoint* FindByGuid(std::string_view guid);  // also finds inactive joints
    static void RemoveFromDictionary(BridgeJoint& joint);
    static engine::SceneObject& GetJointsContainerTransform();

    // Finding joints. The functions with a point or rectangle are in BridgeJointsPlacement.cpp.
    static BridgeJoint* FindClosestJoint(engine::Vector2 point);
    static BridgeJoint* FindClosestJointWithin(engine::Vector2 point, float distance);
    // Both coordinates equal when rounded to 0.01.
    static BridgeJoint* GetJointAtPoint(engine::Vector2 point);
    static std::vector<BridgeJoint*> CollectJointsInRect(const engine::Rect& rect);
    static int GetNumActiveAnchorJoints();
    static int GetNumActiveNonAnchorJoints();

    // Checks for the building tools, in BridgeJointsPlacement.cpp. Distances ignore z.
    static bool JointOverlapsPosition(engine::Vector3 position, float threshold);
    static bool AnchorOverlapsPosition(engine::Vector3 position, const BridgeJoint* excluded,
                                       float threshold);
    static bool JointOverlapsOtherJoints(const BridgeJoint& joint, float threshold);
    static bool JointOverlapsOtherAnchors(const BridgeJoint& joint, float threshold);
    // Careful: despite its name, this returns true when no joint is there.
    static bool SphereOverlapsJoint(engine::Vector3 position, float radius);
    static bool NodeLocationOverlapsBlockingPolygonShape(engine::Vector3 position);
    static bool CanCreateJointAtPosition(engine::Vector3 destination, engine::Vector3 source,
                                         BridgeMaterialType materialType);
    static bool JointsCanAddEdgeWithoutExceedingEdgeLimit(const BridgeJoint& a, const BridgeJoint& b);
    static bool AtSameLocation(const BridgeJoint& a, const BridgeJoint& b);
    // Allows for the rounding errors of anchors that a custom shape moves, which AtSameLocation doesn't.
    static bool AreCoincident(engine::Vector3 a, engine::Vector3 b);
    static bool HasCoincidentJoint(const BridgeJoint& joint) {
        return JointOverlapsOtherJoints(joint, COINCIDENT_DISTANCE);
    }
    // Direction from a to b in degrees from the x axis, -180 to 180; negative if b is lower.
    static float CalculateAngle(const BridgeJoint* a, const BridgeJoint* b);

    // An orphan is an active joint without an active edge.
    static bool IsOrphanedJoint(const BridgeJoint& joint);
    static std::vector<BridgeJoint*> GetOrphanedJoints();  // without anchors
    static void DeleteOrphanedJoints();  // deactivates them, so that undo can bring them back
    static void DestroyOrphanedJoints();
    // Also destroys joints that have no edge left, and appends them to `joints`. Clears the undo history.
    static void DestroyAnchors(std::vector<BridgeJoint*>& joints);
    // Deletes edges that are too long or too short since the anchor was moved, and returns their number.
    // Clears the undo history if there were any.
    static int DeleteInvalidAnchorEdges(BridgeJoint& anchor);
    // Unlike deleted joints, destroyed ones are gone for good.
    static void DestroyAll();
    static void DestroyAllExceptAnchors();
    static void DestroyAllAnchors();
    static void DestroyInactiveJoints();

    static void AddToSimulation();
    static void ApplySimulationResults();

    static std::vector<BridgeJointProxy> Serialize();
    static std::vector<BridgeJointProxy> SerializeNoAnchors();
    static std::vector<BridgeJointProxy> SerializeAnchorsForBridge();
    // For the level. None is split there, because that is stored with the bridge.
    static std::vector<BridgeJointProxy> SerializeAnchors();
    static void Deserialize(const std::vector<BridgeJointProxy>& proxies);
    static void DeserializeSkipAnchors(const std::vector<BridgeJointProxy>& proxies);
    static void DeserializeAnchors(const std::vector<BridgeJointProxy>& proxies);

    // Split joints.
    static int GetNumSplitJoints();
    static int GetNumThreeWaySplitJoints();
    static std::vector<BridgeJoint*> GetSplitjoints();
    static void UnSplitAllJoints();
    // Their marks, in BridgeJointsLooks.cpp.
    static void ShowThreeWaySplitUI();
    static void HideThreeWaySplitUI();
    static void HideHydraulicControllerTwoWaySplitUI();
    static void HideSplitUI();
    static void UnHideSplitUI();
    static void RefreshThreeWaySplitJointNumberVisibility();
    static void HideThreeWaySplitJointNumbers();

    // Looks of all joints, in BridgeJointsLooks.cpp.
    static void UpdateManualOutsideSim();
    static void HightlightJointsInRange(engine::Vector2 position, float range);
    static void SetDefaultHighlightColor();
    static void MakeGreyScale();
    static void MakeDefaultColor();
    static void HideAllUI();
    static void UnHideAllUI();
    static void HideHoverUI();
    static void EnableSplitAnchorJointCaps();
    static void EnableAnchorJointCaps();
    static void DisableJointCaps();
    static void RefreshCaps();
    static void UpdateOutlines();
    static void DisableOutlines();
    static void SetDefaultSortOrder();
    static void SetHydraulicControllerSortOrder();
    static void UpdateFlashingJoints();
    static void ForceStopFlashingOfJoints();

  private:
    static inline engine::Ref<engine::SceneObject> m_JointsContainer;
};
