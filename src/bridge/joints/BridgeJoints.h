#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/bridge/BridgeJointProxy.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;
class BridgeJointFlash;
namespace engine {
class SceneObject;
}

// All joints in the order of their creation, which decides every tie.
class BridgeJoints {
  public:
    static constexpr float MAX_EDGES_PER_JOINT = 32;

    // A joint leaves the list when its object is destroyed, so none of these is ever dead.
    static inline OfLevel<std::vector<BridgeJoint*>> m_Joints{};
    static inline OfLevel<std::vector<BridgeJointFlash*>> m_FlashingJoints{};
    static inline OfLevel<std::unordered_map<std::string, BridgeJoint*>> m_JointDictionary{};
    static inline engine::Ref<engine::SceneObject> m_JointsContainer;

    static BridgeJoint* CreateJoint(engine::Vector3 position, std::string_view guid);
    static BridgeJoint* CreateAnchor(engine::Vector3 position, std::string_view guid);
    static BridgeJoint* CreateDebris(engine::Vector3 position);
    static BridgeJoint* CreateJointFromProxy(const BridgeJointProxy& proxy);
    static BridgeJointProxy MakeProxy(const BridgeJoint& joint);
    static BridgeJoint* FindByGuid(std::string_view guid);  // inactive ones, too
    static void RemoveFromDictionary(BridgeJoint& joint);
    static engine::SceneObject& GetJointsContainerTransform();

    static BridgeJoint* FindClosestJoint(engine::Vector2 point);
    static BridgeJoint* FindClosestJointWithin(engine::Vector2 point, float distance);
    static BridgeJoint* GetJointAtPoint(engine::Vector2 point);  // equal to two decimals
    static std::vector<BridgeJoint*> CollectJointsInRect(const engine::Rect& rect);
    static int GetNumActiveAnchorJoints();
    static int GetNumActiveNonAnchorJoints();

    // Questions of the editing tools; distances are measured in x and y.
    static bool JointOverlapsPosition(engine::Vector3 position, float threshold);
    static bool AnchorOverlapsPosition(engine::Vector3 position, const BridgeJoint* excluded,
                                       float threshold);
    static bool JointOverlapsOtherJoints(const BridgeJoint& joint, float threshold);
    static bool JointOverlapsOtherAnchors(const BridgeJoint& joint, float threshold);
    // True when the spot is free: the tools have always read it this way round.
    static bool SphereOverlapsJoint(engine::Vector3 position, float radius);
    static bool NodeLocationOverlapsBlockingPolygonShape(engine::Vector3 position);
    static bool CanCreateJointAtPosition(engine::Vector3 destination, engine::Vector3 source,
                                         BridgeMaterialType materialType);
    static bool JointsCanAddEdgeWithoutExceedingEdgeLimit(const BridgeJoint& a, const BridgeJoint& b);
    static bool AtSameLocation(const BridgeJoint& a, const BridgeJoint& b);
    // Of the way from a to b, in degrees from +x, negative below the horizon.
    static float CalculateAngle(const BridgeJoint* a, const BridgeJoint* b);

    // An orphan is an active joint without an active edge.
    static bool IsOrphanedJoint(const BridgeJoint& joint);
    static std::vector<BridgeJoint*> GetOrphanedJoints();  // never anchors
    static void DeleteOrphanedJoints();                    // hides them
    static void DestroyOrphanedJoints();
    // Gets the joints that went with them, too.
    static void DestroyAnchors(std::vector<BridgeJoint*>& joints);
    static int DeleteInvalidAnchorEdges(BridgeJoint& anchor);
    static void DestroyAll();
    static void DestroyAllExceptAnchors();
    static void DestroyAllAnchors();
    static void DestroyInactiveJoints();

    static void AddToSimulation();
    static void ApplySimulationResults();

    static std::vector<BridgeJointProxy> Serialize();
    static std::vector<BridgeJointProxy> SerializeNoAnchors();
    static std::vector<BridgeJointProxy> SerializeAnchorsForBridge();
    static std::vector<BridgeJointProxy>
    SerializeAnchors();  // as if none were split: that belongs to the bridge
    static void Deserialize(const std::vector<BridgeJointProxy>& proxies);
    static void DeserializeSkipAnchors(const std::vector<BridgeJointProxy>& proxies);
    static void DeserializeAnchors(const std::vector<BridgeJointProxy>& proxies);

    // Split joints.
    static int GetNumSplitJoints();
    static int GetNumThreeWaySplitJoints();
    static std::vector<BridgeJoint*> GetSplitjoints();
    static void UnSplitAllJoints();
    static void ShowThreeWaySplitUI();
    static void HideThreeWaySplitUI();
    static void HideHydraulicControllerTwoWaySplitUI();
    static void HideSplitUI();
    static void UnHideSplitUI();
    static void RefreshThreeWaySplitJointNumberVisibility();
    static void HideThreeWaySplitJointNumbers();

    // Looks.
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
};
