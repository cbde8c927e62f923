#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"
#include "foundation/ScopedState.h"
#include "records/sim/HydraulicsPhaseProxy.h"

class HydraulicsPhase;

// The registry of the level's hydraulics phases, in the order of their creation.
class HydraulicsPhases {
  public:
    static constexpr int MAX_PHASES = 702;  // number of labels from "A" to "ZZ"
    static inline LevelScoped<std::vector<HydraulicsPhase*>> m_Phases{};

    static HydraulicsPhase* CreatePhase(engine::Vector3 position, std::string_view guid);
    static void DestroyPhase(HydraulicsPhase& phase);
    // Leaves the phases' entries in EventEditor and HydraulicsController to Sandbox::Clear, which calls this.
    static void DestroyAll();
    static HydraulicsPhase* FindByGuid(std::string_view guid);
    static void AddToHydraulicController();
    static std::vector<HydraulicsPhaseProxy> Serialize();
    static void Deserialize(const std::vector<HydraulicsPhaseProxy>& proxies);
    static HydraulicsPhase* CreatePhaseFromProxy(const HydraulicsPhaseProxy& proxy);
    static void ApplyProxyToPhase(HydraulicsPhase& phase, const HydraulicsPhaseProxy& proxy);
};
