#pragma once

#include <algorithm>
#include <vector>

#include "bridge/tools/Grip.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Lives.h"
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

enum class MovementConstraint { NONE, X_AXIS, Y_AXIS };  // limits a drag to one axis

// The selected items of the level editor, and the functions that drag and delete them.
class SandboxSelectionSet {
  public:
    static constexpr engine::Vector3 m_DuplicateOffset{2.0f, 0.0f, 0.0f};

    // In the order in which they were selected.
    static inline OfLevel<std::vector<engine::Ref<SandboxItem>>> m_Items{};
    static inline OfEditorVisit<bool> m_CancelSelectionAfterFinalizeMovement{false};
    static inline OfEditorVisit<bool> m_SelectionFollowsMouse{false};
    static inline OfEditorVisit<MovementConstraint> m_SelectionMovementConstraint{MovementConstraint::NONE};
    static inline OfEditorVisit<engine::Vector2> m_SelectionStartMovingScreenPos{};
    // A press shorter than this many seconds is still a click if the pointer slips a little. Beginners press
    // slowly.
    static inline OfEditorVisit<Grip> m_Grip{Grip(1.0f)};

    static void Init() {}
    static bool IsEmpty() { return m_Items.empty(); }
    static bool MultipleItemsSelected() { return m_Items.size() > 1; }
    static bool IsSelected(const SandboxItem* item);
    static void SelectItem(SandboxItem* item);
    static void SelectItem(SandboxItem* item, bool invert);
    static void SelectItemInverted(SandboxItem* item);
    static void SelectAllInRect(const engine::Rect& rect, bool invert);
    static void DeSelectItem(const SandboxItem* item);
    static void ForceSelection(SandboxItem* pendingSelection);
    static void CancelSelection();
    // The editor has no clipboard. Panel_SandboxMenu duplicates items directly.
    static void CopySelectionSet() {}
    static void CutSelectionSet() { CancelSelection(); }

    // All GetSelected functions return null unless exactly one item is selected.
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
    static engine::Vector2 CalculateSelectSetCenter();  // the selection must not be empty

    // The steps of a drag, from the press to the release.
    static void StartMoving();
    static void SetMovementConstraint(MovementConstraint constraint) {
        m_SelectionMovementConstraint = constraint;
    }
    static void MaybeMoveSelectionWithPointer();
    static void FinalizeMovement();  // one undo step if anything has changed
    static void TakeBackMovement();  // cancels the drag and puts the items back
    static void CancelSelectionFollowingMouse() { m_SelectionFollowsMouse = false; }
    static bool SelectionFollowsMouse() { return m_SelectionFollowsMouse; }
    static bool SelectionSetHasMoved() { return m_Grip.Drags(); }  // also after the pointer has come back
    static engine::Vector3 ConstrainTargetPos(const SandboxItem& item, engine::Vector3 currentPos,
                                              engine::Vector3 targetPos);
    // Limits the x position of a bank: the banks can't pass each other, and can't get too far apart for the
    // world.
    static engine::Vector3 ClampTerrainTargetPosToValidValue(const TerrainIsland& terrain,
                                                             engine::Vector3 targetPos);
    static void UpdateSandboxPositionUI(const SandboxItem& item);  // SandboxPanelRefresh.cpp

    // Deletes the selected items as one undo step. Banks, water, flags and restart phases can't be deleted.
    static void Delete();
};
