#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/level/SandboxItemType.h"

class BridgeJoint;
class SandboxItem;
class Vehicle;
class VehicleStopTrigger;
class ZedAxisVehicle;
namespace engine {
class SceneObject;
}

// The list of all SandboxItems of the level. Finds the item under the pointer, and places new items that the
// player drags out of the editor's trays.
class SandboxItems {
  public:
    static constexpr float DEFAULT_FLOATING_TEXT_YOFFSET = 0.5f;
    static constexpr float DEFAULT_FLOATING_TEXT_Z = -50.0f;
    static constexpr size_t MAX_HOVER_RAYCAST_HITS = 32;

    // The items of all active objects, in the order in which the objects became active.
    static inline std::vector<SandboxItem*> m_Items;
    static inline LevelScoped<engine::Ref<SandboxItem>> m_Hover{};
    // A new item that the player is dragging out of a tray and hasn't dropped yet; null otherwise.
    static inline LevelScoped<engine::Ref<SandboxItem>> m_NewUnPlacedItem{};
    static inline LevelScoped<engine::Vector2> m_NewUplacedItemStartMousePos{};

    static void Init();
    static void UpdateManual();
    static void LateUpdateManual();

    // Finding and selecting items, in SandboxItemsPicking.cpp. Where items overlap, the kind that is usually
    // smaller wins, such as an anchor over the terrain below it (SortBySandboxItemType).
    static SandboxItem* GetItemUnderPos(engine::Vector2 screenPos);
    static SandboxItem* GetSelectedUnderPos(engine::Vector2 screenPos);  // ignores terrain and water
    static SandboxItem* GetHoverItem();
    static SandboxItem* TrySelectItem(engine::Vector2 screenPos);
    // Selects the item below the selected one, so that repeated clicks go through a stack of items.
    static void SelectNextUnderPos(engine::Vector2 screenPos);
    static void MaybeSelectVehicleInEventEditor(SandboxItem& item);
    static int SortBySandboxItemType(const SandboxItem& a, const SandboxItem& b);

    static void ResolveOverlappingFloatingText();  // moves labels up until no two of them overlap
    static void DisableFloatingText();
    static void EnableOutlines();
    static void DisableOutlines();

    static SandboxItem* FindByGuid(std::string_view guid);
    // Adds a SandboxItem to an object whose template has none. Returns the existing item if there is one.
    static SandboxItem* AddSandboxItemComponent(engine::SceneObject& object, SandboxItemType itemType);
    static void RemoveItem(engine::SceneObject& object);  // only takes it off the list; the component stays
    static void DeleteItem(engine::SceneObject& object);
    static engine::SceneObject& GetSandboxContainerTransform();

    // Placing new items, in editor/SandboxItemsPlacing.cpp.
    static void SetNewUnPlacedItem(SandboxItem& item);
    static bool IsNewUnplacedItem(const SandboxItem* item) { return item && item == m_NewUnPlacedItem.Get(); }
    // Whether `item` is the new item and the pointer is over the interface. Dropped there, the item goes to
    // its default place instead of below the pointer, so vehicles hide their outline meanwhile.
    static bool IsNewItemOverInterface(const SandboxItem* item);
    static bool NewUnPlacedItemHasMoved();
    static void MoveUnplacedItemWithPointer(SandboxItem& item);
    static bool ShouldUndoPlacementOnClick();  // nothing in the game asks this at present
    // Adds the new item to the level. After a click without a drag it goes to its kind's default place, or to
    // the nearest one that is free.
    static void PlaceNewItem();
    static void CancelNewItem();  // discards the new item
    static void MaybePositionAtCenterOfScreen(SandboxItem& item);
    static engine::Vector3 GetValidPositionForAnchor(const BridgeJoint& anchor);
    // Moves a new object aside if another one of its kind is in almost the same place and would hide it.
    static void ResolveOverlap(SandboxItem& item);
    static void PlayPlaceSound(SandboxItemType type);
    static bool PlaceNewVehicle(Vehicle& vehicle, bool useDefaultStartPos);  // false if there is no room
    static void PlaceVehicleAtDefaultStart(Vehicle& vehicle);
    static void PlaceNewZedAxisVehicle(ZedAxisVehicle& vehicle, bool useDefaultStartPos);
    static void PlaceZedAxisVehicleAtDefaultStart(ZedAxisVehicle& vehicle);
    // Creates the vehicle's flag on the right bank. Returns null if there is no right bank.
    static VehicleStopTrigger* CreateGoalTriggerForVehicle(Vehicle& vehicle);

  private:
    static inline engine::Ref<engine::SceneObject> m_SandboxItemContainer;
};
