/*
 * Declares the static functions that manage the flags, with the measurements from which
 * VehicleStopTrigger fits its pole. Functions that create or look for a flag can return null, so
 * callers have to check.
 */
#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "foundation/ScopedState.h"
#include "records/sim/VehicleStopTriggerProxy.h"

namespace engine {
class SceneObject;
struct Ray;
}  // namespace engine
class VehicleStopTrigger;

// The registry of the level's victory flags, in the order of their creation.
class VehicleStopTriggers {
  public:
    // Has to stay above POLE_TOP_HEIGHT, which is subtracted before the pole is scaled; otherwise
    // the scale would be zero or negative. At 0.75 it is about 0.099.
    static constexpr float MIN_POLE_HEIGHT = 0.75f;
    static constexpr float DEFAULT_POLE_HEIGHT = 1.75f;
    static constexpr float POLE_TOP_HEIGHT = 0.1254f;         // the knob on the pole
    static constexpr float POLE_HEIGHT_DIVISOR = 6.2847195f;  // the length of the pole's mesh
    static constexpr float FLAG_OFFSET_FROM_TOP = 0.395f;
    // Comes to 0.387, so on a pole of default height the rope sits at 1.363.
    static constexpr float FLAG_ROPE_OFFSET_FROM_TOP = FLAG_OFFSET_FROM_TOP - 0.008f;
    // Plain pointers: whoever destroys a flag has to take it out of here as well.
    static inline LevelScoped<std::vector<VehicleStopTrigger*>> m_Triggers{};

    static VehicleStopTrigger* CreateTrigger(const engine::SceneObject* prefab, engine::Color color,
                                             engine::Vector3 pos, engine::Quaternion rot);
    static void DestroyTrigger(VehicleStopTrigger& trigger);
    static void DestroyAll();
    static VehicleStopTrigger* FindTriggerThatStopsVehicle(std::string_view guid);
    static void Restore();

    static void UpdateOutlines();
    static void DisableOutlines();
    static void DesaturateAllExceptForVehicle(std::string_view guid);
    static VehicleStopTrigger* CastRay(const engine::Ray& ray);
    static VehicleStopTrigger* GetClosestToWorldPos(engine::Vector3 worldPos,
                                                    const std::vector<VehicleStopTrigger*>& triggers);

    static std::vector<VehicleStopTriggerProxy> Serialize();
    static void Deserialize(const std::vector<VehicleStopTriggerProxy>& proxies);
    // Returns null if the template or the vehicle isn't found, or if a number in the record isn't
    // accepted.
    static VehicleStopTrigger* CreateTriggerFromProxy(const VehicleStopTriggerProxy& proxy);
    static void ApplyProxyToTrigger(VehicleStopTrigger& trigger, const VehicleStopTriggerProxy& proxy);

  private:
    // Scratch space of CastRay. Its content means nothing after the call and may point to flags
    // that are gone.
    static inline std::vector<VehicleStopTrigger*> m_CastRayCandidates;
};
