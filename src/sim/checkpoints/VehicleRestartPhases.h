/*
 * Declares the static functions through which restart phases are created, found, saved and
 * removed, all working on the one list m_Phases.
 */
#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"
#include "foundation/ScopedState.h"
#include "records/sim/VehicleRestartPhaseProxy.h"

class VehicleRestartPhase;

// The registry of the level's restart phases, in the order of their creation.
class VehicleRestartPhases {
  public:
    // Holds plain pointers, so a phase has to leave the list before its object goes, as
    // DestroyPhase sees to.
    static inline LevelScoped<std::vector<VehicleRestartPhase*>> m_Phases{};

    static VehicleRestartPhase* CreatePhase(engine::Vector3 pos, std::string_view guid,
                                            std::string_view vehicleGuid);
    static void DestroyPhase(VehicleRestartPhase& phase);
    static void DestroyAll();
    static VehicleRestartPhase* FindByGuid(std::string_view guid);
    static void RefreshEventUnitLabels();

    static std::vector<VehicleRestartPhaseProxy> Serialize();
    static void Deserialize(const std::vector<VehicleRestartPhaseProxy>& proxies);
    // Returns null if the phase couldn't be created; Deserialize then simply goes on with the next
    // proxy.
    static VehicleRestartPhase* CreatePhaseFromProxy(const VehicleRestartPhaseProxy& proxy);
    static void ApplyProxyToPhase(VehicleRestartPhase& phase, const VehicleRestartPhaseProxy& proxy);
};
