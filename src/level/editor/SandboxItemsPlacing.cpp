#include <cmath>

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "game/input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicle.h"
#include "view/UtilsPicking.h"

void SandboxItems::SetNewUnPlacedItem(SandboxItem& item) {
    m_NewUnPlacedItem = &item;
    m_NewUplacedItemStartMousePos = GameInput::GetMousePosition();
    item.Object().SetActive(false);
}

bool SandboxItems::NewUnPlacedItemHasMoved() {
    const engine::Vector2 way = GameInput::GetMousePosition() - m_NewUplacedItemStartMousePos;
    return std::fabs(way.x) > 1.0f || std::fabs(way.y) > 1.1f;
}

void SandboxItems::MoveUnplacedItemWithPointer(SandboxItem& item) {
    using enum SandboxItemType;
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    if (auto* terrain = item.Object().Get<TerrainIsland>())
        terrain->UpdateVerticalStretch(Utils::GetWorldPointFromScreenPos(pointer).y);
    engine::Vector3 target = Utils::GetWorldPointFromScreenPos(pointer + item.m_OffsetFromPointer.XY());
    if (item.m_Type == TERRAIN || item.m_Type == ROCK || item.m_Type == SUPPORT_PILLAR)
        target.y = item.GetTransform().Position().y;
    const engine::Vector3 snapped = item.SnapPosToGrid(target);
    if (item.TargetPosIsValid(snapped))
        item.GetTransform().SetPosition(SandboxInput::m_ForceIgnoreGrid ? target : snapped);
}

VehicleStopTrigger* SandboxItems::CreateGoalTriggerForVehicle(Vehicle& vehicle) {
    const TerrainIsland* bank = TerrainIslands::GetRightTerrain();
    if (!bank) {
        engine::LogWarning("Could not find right terrain for placing vehicle goal flag");
        return nullptr;
    }
    if (!bank->m_SpawnPoint)
        engine::LogWarning(
            "Right terrain requires a TerrainIslandSpawnPoint for default vehicle goal location");
    const engine::Transform& goal =
        bank->m_SpawnPoint ? bank->m_SpawnPoint->GetTransform() : bank->GetTransform();
    VehicleStopTrigger* flag =
        VehicleStopTriggers::CreateTrigger(Prefabs::Instance().m_VictoryFlag, vehicle.m_DominantColor,
                                           vehicle.m_SandboxItem->SnapPosToGrid(goal.Position()), {});
    if (!flag) return nullptr;
    flag->ResolveOverlap();
    flag->m_VehicleGuid = vehicle.m_Guid;
    return flag;
}
