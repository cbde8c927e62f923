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

// The list of all items of the level. Finds the item below the pointer, and places new items that are dragged
// out of the editor's trays.
class SandboxItems {
  public:
    static constexpr float DEFAULT_FLOATING_TEXT_YOFFSET = 0.5f;
    static constexpr float DEFAULT_FLOATING_TEXT_Z = -50.0f;
    static constexpr size_t MAX_HOVER_RAYCAST_HITS = 32;

    // The items of active objects, in the order in which the objects were activated.
    static inline std::vector<SandboxItem*> m_Items;
    static inline OfLevel<engine::Ref<SandboxItem>> m_Hover{};
    // The new item that is being dragged out of a tray, or null.
    static inline OfLevel<engine::Ref<SandboxItem>> m_NewUnPlacedItem{};
    static inline OfLevel<engine::Vector2> m_NewUplacedItemStartMousePos{};

    static void Init();
    static void UpdateManual();
    static void LateUpdateManual();

    // If several items overlap there, the kind that is usually smaller wins, such as an anchor over the
    // terrain below it.
    static SandboxItem* GetItemUnderPos(engine::Vector2 screenPos);
    static SandboxItem* GetSelectedUnderPos(engine::Vector2 screenPos);  // ignores selected terrain and water
    static SandboxItem* GetHoverItem();
    static SandboxItem* TrySelectItem(engine::Vector2 screenPos);
    static void SelectNextUnderPos(engine::Vector2 screenPos);  // the next item below the selected one
    static void MaybeSelectVehicleInEventEditor(SandboxItem& item);
    static int SortBySandboxItemType(const SandboxItem& a, const SandboxItem& b);

    static void ResolveOverlappingFloatingText();  // later labels move up until they cover no earlier one
    static void DisableFloatingText();
    static void EnableOutlines();
    static void DisableOutlines();

    static SandboxItem* FindByGuid(std::string_view guid);
    // For objects whose template has no SandboxItem. If the object has one already, returns it unchanged.
    static SandboxItem* AddSandboxItemComponent(engine::SceneObject& object, SandboxItemType itemType);
    static void RemoveItem(engine::SceneObject& object);  // the component stays on the object
    static void DeleteItem(engine::SceneObject& object);
    static engine::SceneObject& GetSandboxContainerTransform();

    // Placing new items: editor/SandboxItemsPlacing.cpp
    static void SetNewUnPlacedItem(SandboxItem& item);
    static bool IsNewUnplacedItem(const SandboxItem* item) { return item && item == m_NewUnPlacedItem.Get(); }
    // Whether the item is the new one and the pointer is over the interface. Released there, it is placed
    // somewhere else, so a vehicle hides its outline.
    static bool IsNewItemOverInterface(const SandboxItem* item);
    static bool NewUnPlacedItemHasMoved();
    static void MoveUnplacedItemWithPointer(SandboxItem& item);
    static bool ShouldUndoPlacementOnClick();
    // At the pointer, or after a click on its tile at the default place of its kind.
    static void PlaceNewItem();
    static void DropUnplacedItem();  // deletes the new item; this is no undo step
    static void MaybePositionAtCenterOfScreen(SandboxItem& item);
    static engine::Vector3 GetValidPositionForAnchor(const BridgeJoint& anchor);
    static void PlayPlaceSound(SandboxItemType type);
    static bool PlaceNewVehicle(Vehicle& vehicle, bool useDefaultStartPos);
    static void PlaceVehicleAtDefaultStart(Vehicle& vehicle);
    static void PlaceNewZedAxisVehicle(ZedAxisVehicle& vehicle, bool useDefaultStartPos);
    static void PlaceZedAxisVehicleAtDefaultStart(ZedAxisVehicle& vehicle);
    // Null if there is no right bank.
    static VehicleStopTrigger* CreateGoalTriggerForVehicle(Vehicle& vehicle);

  private:
    static inline engine::Ref<engine::SceneObject> m_SandboxItemContainer;
};
