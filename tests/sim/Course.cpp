/*
 * Puts a level record together in `level` and hands it over to be played. Banks comes first and
 * sets up the land; anchors, joints, edges and vehicles are then appended, and refer to each other
 * by guid. Stars and signs belong to the vehicle added last, so Car has to be called before them.
 * Open gives the record away, and after that the static functions look at the live vehicles
 * instead.
 */
#include "tests/sim/Course.h"

#include <cmath>
#include <utility>

#include "dev/LevelViewer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

void Course::Banks(float gap, float leftRaised, float rightRaised) {
    level.m_Version = SandboxLayoutData::CURRENT_VERSION;
    level.m_ThemeStubKey = "PineMountains";
    level.m_TerrainStretches.resize(2);
    level.m_TerrainStretches[0].m_HeightAdded = leftRaised;
    level.m_TerrainStretches[1].m_HeightAdded = rightRaised;
    level.m_TerrainStretches[1].m_Pos.x = gap;
    level.m_TerrainStretches[1].m_Flipped = true;
}

std::string Course::Anchor(Vector2 position) {
    // The number is the count before the push, so the first anchor is "anchor0".
    level.m_Anchors.push_back({position, true, false, "anchor" + std::to_string(level.m_Anchors.size())});
    return level.m_Anchors.back().m_Guid;
}

std::string Course::Joint(Vector2 position) {
    auto& joints = level.m_Bridge.m_BridgeJoints;
    joints.push_back({position, false, false, "joint" + std::to_string(joints.size())});
    return joints.back().m_Guid;
}

void Course::Edge(const std::string& a, const std::string& b, BridgeMaterialType material) {
    // The edge's own guid joins those of its ends, such as "anchor0joint0".
    level.m_Bridge.m_BridgeEdges.push_back({material, a + b, a, b});
}

void Course::FirmRoad(Vector2 from, Vector2 to) {
    // A piece is at most 2 metres long: 5 metres give ceil(2.5) = 3 pieces. If both ends are
    // equal, only the first anchor is made.
    const float pieces = std::ceil((to - from).Length() / 2.0f);
    std::string last = Anchor(from);
    for (float i = 1.0f; i <= pieces; i++) {
        const std::string next = Anchor(Lerp(from, to, i / pieces));
        Edge(std::exchange(last, next), next);
    }
}

VehicleProxy& Course::Car(const std::string& guid, Vector2 start, Vector2 flag, const std::string& kind) {
    level.m_VehicleStopTriggers.push_back({flag, {}, 1.75f, 0.0f, false, "VictoryFlag", guid, ""});
    VehicleProxy& car =
        level.m_Vehicles.emplace_back(Prefabs::Instance().Find(kind)->Get<Vehicle>()->DefaultRecord());
    car.m_PrefabName = kind;
    car.m_Guid = guid;
    car.m_Pos = start;
    car.m_Flipped = flag.x < start.x;
    return car;
}

CheckpointProxy& Course::AddCheckpoint(const std::string& guid, float x) {
    VehicleProxy& car = level.m_Vehicles.back();
    car.m_CheckpointGuids.push_back(guid);
    // The link goes both ways: the car lists the star's guid, and the star holds the car's.
    level.m_Checkpoints.push_back(
        {{x, Ground + 1.0f}, "CheckpointStar", car.m_Guid, "", false, false, false, guid, ""});
    return level.m_Checkpoints.back();
}

void Course::AddStopCheckpoint(const std::string& guid, float x, const std::string& restart, bool reverses,
                               float delay) {
    CheckpointProxy& mark = AddCheckpoint(guid, x);
    mark.m_StopVehicle = true;
    mark.m_ReverseVehicleOnRestart = reverses;
    mark.m_VehicleRestartPhaseGuid = restart;
    level.m_VehicleRestartPhases.push_back({delay, restart, mark.m_VehicleGuid, ""});
}

void Course::Timeline(const std::vector<std::vector<std::string>>& stages, const std::string& checkpoint) {
    EventTimelineProxy& timeline = level.m_EventTimelines.emplace_back();
    timeline.m_CheckpointGuid = checkpoint;
    for (const auto& guids : stages) {
        EventStageProxy& stage = timeline.m_Stages.emplace_back();
        for (const std::string& guid : guids) stage.m_Units.push_back({guid});
    }
}

void Course::Open() {
    // The exchange leaves a fresh record behind, so the next level in the same test starts without
    // pieces of this one.
    LevelViewer::Open("", std::make_shared<SandboxLayoutData>(std::exchange(level, {})), true);
}

Vehicle& Course::GetVehicle(const std::string& guid) {
    return *engine::Ref<Vehicle>(Vehicles::FindByGuid(guid));
}

float Course::X(const std::string& guid) {
    return GetVehicle(guid).GetTransform().Position().x;
}

bool Course::RunFastUntil(const std::function<bool()>& condition, double seconds) {
    // A frame is 0.1 seconds long, so 60 seconds are at most 600 frames. The condition is asked
    // before each frame and once more for the result.
    for (int frame = 0; frame < seconds * 10.0 && !condition(); frame++) engine::Driver::RunFrames(1, 0.1);
    return condition();
}
