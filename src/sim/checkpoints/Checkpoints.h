#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "foundation/ScopedState.h"
#include "records/sim/CheckpointProxy.h"

namespace engine {
class SceneObject;
struct Ray;
}  // namespace engine
class Checkpoint;

// The registry of the level's checkpoints, in the order of their creation.
class Checkpoints {
  public:
    static inline LevelScoped<std::vector<Checkpoint*>> m_Checkpoints{};

    static Checkpoint* CreateCheckpoint(const engine::SceneObject* prefab, engine::Color color,
                                        engine::Vector3 pos, engine::Quaternion rot, std::string_view guid);
    static void DestroyCheckpoint(Checkpoint& checkpoint);
    static void DestroyAll();
    static Checkpoint* FindByGuid(std::string_view guid);
    static Checkpoint* FindCheckpointForVehicle(std::string_view vehicleGuid);
    static Checkpoint* FindCheckpointForVehicleRestartPhase(std::string_view phaseGuid);

    static void Restore();  // makes the checkpoints that were collected in the last run appear again
    // Pulse lets the checkpoints grow and shrink like a beating heart. The game doesn't call it, only the two
    // functions that end it.
    static void Pulse();
    static void ResetScale();
    static void ResetHeartbeatTimer();

    static void UpdateOutlines();
    static void DisableOutlines();
    static void UpdateFloatingText();
    static void DesaturateAllExceptForVehicle(std::string_view guid);
    static Checkpoint* CastRay(const engine::Ray& ray);
    static Checkpoint* GetClosestToWorldPos(engine::Vector3 worldPos,
                                            const std::vector<Checkpoint*>& checkpoints);

    static std::vector<CheckpointProxy> Serialize();
    static void Deserialize(const std::vector<CheckpointProxy>& proxies);
    static Checkpoint* CreateCheckpointFromProxy(const CheckpointProxy& proxy);
    static void ApplyProxyToCheckpoint(Checkpoint& checkpoint, const CheckpointProxy& proxy);

  private:
    static inline std::vector<Checkpoint*> m_CastRayCandidates;  // a list that each CastRay uses again
};
