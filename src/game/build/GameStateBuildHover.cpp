/*
 * Tracks the sandbox item, edge and sliders under the pointer, and fades the level around a
 * vehicle that is being held. UpdateHoverItems stores the item and the time at which it changed,
 * and UpdateHoverVisibility works from what was stored last. Once the item has been held long
 * enough, the other vehicles, flags and checkpoints lose their color, and each further call pushes
 * the expiry time ahead. The color comes back when that time runs out after the press.
 */
#include <limits>

#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

// The part of GameStateBuild that finds out what is under the pointer. A press on a vehicle, its flag or one
// of its checkpoints greys out all other vehicles.

namespace {

// An icon in the open hydraulics window wins over whatever lies behind it in the level. An icon
// without a vehicle, or no icon, falls back to the item at the pointer's position.
SandboxItem* ItemUnderPressedPointer() {
    const EventUnit* icon = HydraulicsControllerWindow::IsOpen()
                                ? GameUI::m_Instance->m_HydraulicsController->RaycastToGetIconUnderMouse()
                                : nullptr;
    const Vehicle* vehicle = icon ? icon->GetVehicle() : nullptr;
    return vehicle ? vehicle->m_SandboxItem.Get()
                   : SandboxItems::GetItemUnderPos(GameInput::GetMousePosition());
}

bool BelongsToAVehicle(const SandboxItem* item) {
    using enum SandboxItemType;
    return item &&
           (item->m_Type == VEHICLE || item->m_Type == VEHICLE_STOP_TRIGGER || item->m_Type == CHECKPOINT);
}

// An item doesn't know its owner, so the three lists are searched for the entry that holds it.
// Flags and checkpoints lead to their vehicle by guid. The result is null for an item in none of
// the lists, so callers must check it.
const Vehicle* VehicleOf(const SandboxItem& item) {
    for (const VehicleStopTrigger* flag : VehicleStopTriggers::m_Triggers)
        if (flag->m_SandboxItem == &item) return Vehicles::FindByGuid(flag->m_VehicleGuid);
    for (const Checkpoint* checkpoint : Checkpoints::m_Checkpoints)
        if (checkpoint->m_SandboxItem == &item) return Vehicles::FindByGuid(checkpoint->m_VehicleGuid);
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->m_SandboxItem == &item) return vehicle;
    return nullptr;
}

// Says what the '#' on a star or stop sign means.
void ExplainCheckpointOrder(const SandboxItem& item) {
    constexpr float Seconds = 3.0f;
    const Vehicle* vehicle = item.m_Type == SandboxItemType::CHECKPOINT ? VehicleOf(item) : nullptr;
    if (vehicle && vehicle->m_OrderedCheckpoints && !BridgeJointPlacement::m_SelectedJoint)
        ScreenMessage::Show(ScreenMessage::GetBuildModeLocation(),
                            item.GetTextMeshString() + ": " + Localize::Get("UI_EDIT_ORDERED"), Seconds);
}

// Works for the three lists because their elements each have an m_SandboxItem. Owners without an
// item, and items that still have their color, are skipped.
template <class Owners>
void UnDesaturateAll(const Owners& owners) {
    for (const auto* owner : owners)
        if (owner->m_SandboxItem && owner->m_SandboxItem->m_Desaturated) owner->m_SandboxItem->UnDesaturate();
}

}  // namespace

void GameStateBuild::UpdateHoverItems() {
    SandboxItem* item = GameInput::GetMouseButton(0) ? ItemUnderPressedPointer() : nullptr;
    // Both comparisons need the old m_HoverSandboxItem, so it is overwritten last. A held item
    // therefore keeps its start time, and its message is shown once per press, not on each call.
    // Releasing the button counts as a change to null.
    if (item != m_HoverSandboxItem) m_HoverStartTime = engine::Time::UnscaledNow();
    if (item && item != m_HoverSandboxItem) ExplainCheckpointOrder(*item);
    m_HoverSandboxItem = item;
}

// The clock also runs while nothing is hovered, so this can be true without an item. Callers test
// m_HoverSandboxItem first.
bool GameStateBuild::HasHoverDelayPassed() {
    return engine::Time::UnscaledNow() - m_HoverStartTime >= MIN_HOVER_SECONDS_TO_HIDE;
}

void GameStateBuild::UpdateHoverEdge() {
    const BridgeEdge* before = m_HoverEdge;
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    // Joints cover the ends of their edges. Over a joint, the last edge stays m_HoverEdge.
    if (!Utils::GetClosestRaycastHit(pointer, Utils::JOINT_LAYER_MASK))
        m_HoverEdge = BridgeEdges::GetClosestEdgeIntersectingScreenPos(pointer);
    // The frame that finds another edge stores 0, and later frames add their length: with frames
    // of 0.02 s, the second frame after the change gives 0.04.
    m_HoverEdgeSeconds =
        m_HoverEdge == before ? m_HoverEdgeSeconds + engine::Time::UnscaledFrameTime() : 0.0f;
}

void GameStateBuild::UpdateHoverSliders() {
    m_HoverBridgeSpringSlider = BridgeSprings::GetSpringSliderUnderMouse();
    m_HoverPistonSlider = Pistons::GetPistonSliderUnderMouse();
}

void GameStateBuild::UpdateHoverVisibility() {
    if (BelongsToAVehicle(m_HoverSandboxItem) && !BridgeJointPlacement::m_SelectedJoint)
        return DesaturateUnHoveredVehiclesFlagsAndCheckpoints();
    // Right after a release the time still lies ahead, so the grey stays for HOVER_PERSIST_SECONDS
    // and doesn't flicker between two presses.
    if (engine::Time::UnscaledNow() <= m_HoverPersistExpireTime) return;
    UnDesaturateAllVehiclesFlagsAndCheckpoints();
    // No time exceeds the largest float, so the check above returns from now on, until another
    // vehicle is held.
    m_HoverPersistExpireTime = std::numeric_limits<float>::max();
}

void GameStateBuild::DesaturateUnHoveredVehiclesFlagsAndCheckpoints() {
    const Vehicle* vehicle =
        m_HoverSandboxItem && HasHoverDelayPassed() ? VehicleOf(*m_HoverSandboxItem) : nullptr;
    // Before the delay has passed, neither colors nor expiry time change, so grey left by an
    // earlier vehicle remains meanwhile.
    if (!vehicle) return;
    Vehicles::DesaturateAllExcept(vehicle->m_Guid);
    VehicleStopTriggers::DesaturateAllExceptForVehicle(vehicle->m_Guid);
    Checkpoints::DesaturateAllExceptForVehicle(vehicle->m_Guid);
    m_HoverPersistExpireTime = engine::Time::UnscaledNow() + HOVER_PERSIST_SECONDS;
}

void GameStateBuild::UnDesaturateAllVehiclesFlagsAndCheckpoints() {
    UnDesaturateAll(Vehicles::m_Vehicles);
    UnDesaturateAll(VehicleStopTriggers::m_Triggers);
    UnDesaturateAll(Checkpoints::m_Checkpoints);
}

// Only the vehicle's own item counts here. A press on its flag or checkpoint greys out the others
// but gives the vehicle no focus.
bool GameStateBuild::VehicleHasHoverFocus(const Vehicle& vehicle) {
    return m_HoverSandboxItem && m_HoverSandboxItem == vehicle.m_SandboxItem && HasHoverDelayPassed();
}
