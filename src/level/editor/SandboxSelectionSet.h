#pragma once

#include <algorithm>
#include <vector>

#include "bridge/tools/PointerDrag.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "foundation/ScopedState.h"
#include "level/SandboxItem.h"

class Checkpoint;
class CustomShape;
class FlyingObject;
class HydraulicsPhase;
class Pillar;
class Platform;
class Ramp;
class Rock;
class SupportPillar;
class TerrainIsland;
class Vehicle;
class VehicleRestartPhase;
class VehicleStopTrigger;
class WaterBlock;
class ZedAxisVehicle;

enum class MovementConstraint { NONE, X_AXIS, Y_AXIS };  // the only axis along which items can be dragged

// The selected items of the level editor. Also drags and deletes them.
class SandboxSelectionSet {
  public:
    static constexpr engine::Vector3 m_DuplicateOffset{2.0f, 0.0f, 0.0f};

    // In the order of their selection.
    static inline LevelScoped<std::vector<engine::Ref<SandboxItem>>> m_Items{};
    // Set when a joint of the bridge has replaced the moved anchor (see MaybeReplaceJointWithAnchor).
    static inline EditorScoped<bool> m_CancelSelectionAfterFinalizeMovement{false};
    static inline EditorScoped<MovementConstraint> m_SelectionMovementConstraint{MovementConstraint::NONE};

    static void Init() {}  // nothing to prepare
    static bool IsEmpty() { return m_Items.empty(); }
    static bool MultipleItemsSelected() { return m_Items.size() > 1; }
    static bool IsSelected(const SandboxItem* item);
    // SelectItem adds the item to the selection, ForceSelection selects nothing else.
    static void SelectItem(SandboxItem* item);
    // With `invert`, items that are already selected get deselected.
    static void SelectItem(SandboxItem* item, bool invert);
    static void SelectItemInverted(SandboxItem* item);
    static void SelectAllInRect(const engine::Rect& rect, bool invert);
    static void DeSelectItem(const SandboxItem* item);
    static void ForceSelection(SandboxItem* pendingSelection);
    static void CancelSelection();
    // The editor has no clipboard. To copy objects, Panel_SandboxMenu duplicates the selection.
    static void CopySelectionSet() {}
    static void CutSelectionSet() { CancelSelection(); }

    // These functions return null unless exactly one item is selected.
    static SandboxItem* GetSelectedItem() { return m_Items.size() == 1 ? m_Items[0].Get() : nullptr; }
    static engine::SceneObject* GetSelectedGameObject();
    template <class Kind>
    static Kind* GetSelected() {
        const engine::SceneObject* object = GetSelectedGameObject();
        return object ? object->Get<Kind>() : nullptr;
    }
    static BridgeJoint* GetSelectedAnchor();
    static HydraulicsPhase* GetSelectedHydraulicsPhase();
    static VehicleRestartPhase* GetSelectedVehicleRestartPhase();
    static Platform* GetSelectedPlatform();
    static Ramp* GetSelectedRamp();
    static TerrainIsland* GetSelectedTerrain();
    static Vehicle* GetSelectedVehicle();
    static VehicleStopTrigger* GetSelectedVehicleStopTrigger();
    static WaterBlock* GetSelectedWaterBlock();
    static Checkpoint* GetSelectedCheckpoint();
    static ZedAxisVehicle* GetSelectedZedAxisVehicle();
    static CustomShape* GetSelectedCustomShape();
    static FlyingObject* GetSelectedFlyingObject();
    static Rock* GetSelectedRock();
    static Pillar* GetSelectedPillar();
    static SupportPillar* GetSelectedSupportPillar();

    template <class Kind>
    static int GetNumberOfType() {
        const auto isOfKind = [](const SandboxItem* item) { return item->Object().Get<Kind>() != nullptr; };
        return static_cast<int>(std::ranges::count_if(m_Items, isOfKind));
    }
    template <class Kind>
    static bool ContainsType() {
        return GetNumberOfType<Kind>() > 0;
    }
    static engine::Vector2 CalculateSelectSetCenter();  // at least one item has to be selected

    // Dragging the selection, from the press to the release, in SandboxSelectionSetDragging.cpp.
    static void StartMoving();
    static void SetMovementConstraint(MovementConstraint constraint) {
        m_SelectionMovementConstraint = constraint;
    }
    static void MaybeMoveSelectionWithPointer();
    static void FinalizeMovement();  // ends the drag and records an undo step if anything has changed
    static void CancelMovement();    // cancels the drag: the items go back to where they were
    static void CancelSelectionFollowingMouse() { m_SelectionFollowsMouse = false; }
    static bool SelectionFollowsMouse() { return m_SelectionFollowsMouse; }
    static bool SelectionSetHasMoved() { return m_Drag.HasMoved(); }  // stays true if the pointer returns
    static engine::Vector3 ConstrainTargetPos(const SandboxItem& item, engine::Vector3 currentPos,
                                              engine::Vector3 targetPos);
    // Keeps a bank from passing the other one, and from moving further away than MAX_BOOKEND_SEPARATION.
    static engine::Vector3 ClampTerrainTargetPosToValidValue(const TerrainIsland& terrain,
                                                             engine::Vector3 targetPos);
    static void UpdateSandboxPositionUI(const SandboxItem& item);  // see SandboxPanelRefresh.cpp

    // Deletes the selected items in one undo step. Banks, water, flags and restart phases can't be deleted.
    static void Delete();

  private:
    static inline EditorScoped<bool> m_SelectionFollowsMouse{false};
    static inline EditorScoped<engine::Vector2> m_SelectionStartMovingScreenPos{};
    // Decides when a press becomes a drag. With a mouse, beginners press long: up to a second is a click.
    static inline EditorScoped<PointerDrag> m_Drag{PointerDrag(1.0f)};
};
