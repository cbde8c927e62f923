#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/level/SandboxItemType.h"

class BridgeJoint;
class SandboxItem;
class Vehicle;
class VehicleStopTrigger;
class ZedAxisVehicle;
namespace engine {
class SceneObject;
}

// All items of the level, and which of them lies under the pointer.
class SandboxItems {
  public:
    static constexpr float DEFAULT_FLOATING_TEXT_YOFFSET = 0.5f;
    static constexpr float DEFAULT_FLOATING_TEXT_Z = -50.0f;
    static constexpr size_t MAX_HOVER_RAYCAST_HITS = 32;

    // Those of active objects, in the order in which they were switched on.
    static inline std::vector<SandboxItem*> m_Items;
    static inline OfLevel<engine::Ref<SandboxItem>> m_Hover{};
    // The one that was dragged out of the editor's menu and still follows the pointer.
    static inline OfLevel<engine::Ref<SandboxItem>> m_NewUnPlacedItem{};
    static inline OfLevel<engine::Vector2> m_NewUplacedItemStartMousePos{};

    static void Init();
    static void UpdateManual();
    static void LateUpdateManual();

    // Where several lie on each other, the smaller kind wins: an anchor before the terrain that it is on.
    static SandboxItem* GetItemUnderPos(engine::Vector2 screenPos);
    static SandboxItem* GetSelectedUnderPos(engine::Vector2 screenPos);  // unless it is the ground
    static SandboxItem* GetHoverItem();
    static SandboxItem* TrySelectItem(engine::Vector2 screenPos);
    static void SelectNextUnderPos(engine::Vector2 screenPos);  // in place of the one that is selected
    static void MaybeSelectVehicleInEventEditor(SandboxItem& item);
    static int SortBySandboxItemType(const SandboxItem& a, const SandboxItem& b);

    static void ResolveOverlappingFloatingText();  // later labels move up until they cover no earlier one
    static void DisableFloatingText();
    static void EnableOutlines();
    static void DisableOutlines();

    static SandboxItem* FindByGuid(std::string_view guid);
    // For objects whose template has no item. One that is there already stays as it is.
    static SandboxItem* AddSandboxItemComponent(engine::SceneObject& object, SandboxItemType itemType);
    static void RemoveItem(engine::SceneObject& object);  // the component stays on the object
    static void DeleteItem(engine::SceneObject& object);
    static engine::SceneObject& GetSandboxContainerTransform();

    // Placing new items: editor/SandboxItemsPlacing.cpp
    static void SetNewUnPlacedItem(SandboxItem& item);
    static bool IsNewUnplacedItem(const SandboxItem* item) { return item && item == m_NewUnPlacedItem.Get(); }
    // Letting go there doesn't put it under the pointer, so a vehicle shows no outline.
    static bool IsNewItemOverInterface(const SandboxItem* item);
    static bool NewUnPlacedItemHasMoved();
    static void MoveUnplacedItemWithPointer(SandboxItem& item);
    static bool ShouldUndoPlacementOnClick();
    static void PlaceNewItem();      // where it is, or after a mere click in its kind's usual place
    static void DropUnplacedItem();  // as if it had never been made
    static void MaybePositionAtCenterOfScreen(SandboxItem& item);
    static engine::Vector3 GetValidPositionForAnchor(const BridgeJoint& anchor);
    static void PlayPlaceSound(SandboxItemType type);
    static bool PlaceNewVehicle(Vehicle& vehicle, bool useDefaultStartPos);
    static void PlaceVehicleAtDefaultStart(Vehicle& vehicle);
    static void PlaceNewZedAxisVehicle(ZedAxisVehicle& vehicle, bool useDefaultStartPos);
    static void PlaceZedAxisVehicleAtDefaultStart(ZedAxisVehicle& vehicle);
    static VehicleStopTrigger* CreateGoalTriggerForVehicle(Vehicle& vehicle);  // none without a right bank

  private:
    static inline engine::Ref<engine::SceneObject> m_SandboxItemContainer;
};
