#pragma once

#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/math/Vector3.h"
#include "records/level/WorkshopProxy.h"

struct SandboxLayoutData;

// What the workshop knows of the current level, and whether it would take it. Nothing is sent yet.
class WorkshopSubmit {
  public:
    static constexpr const char* DEFAULT_TITLE = "";
    static constexpr const char* DEFAULT_DESCRIPTION = "";

    static inline std::string m_Id;  // empty for a level that was never published
    static inline std::string m_LeaderboardId;
    static inline std::string m_Title;
    static inline std::string m_Description;
    static inline std::vector<std::string> m_Tags;
    static inline bool m_AutoPlay = false;

    // The run that proves a level can be solved.
    static inline bool m_RunSimulationBeforeSubmit = false;
    static inline bool m_RanSimulation = false;
    static inline bool m_SimulationPassed = false;

    static void Reset();
    static WorkshopProxy Serialize();
    static void Deserialize(const WorkshopProxy& proxy);
    static void SetTags(bool /*autoPlay*/) {}
    static void Submit(const engine::Bytes& /*previewBytes*/, const SandboxLayoutData&) {}

    static bool VehiclesInLevel();
    static bool BridgeInLevel();
    // A joint inside the ground or another object, or an edge through something that blocks it.
    static bool BridgeHasIllegalNodePlacement();
    static engine::Vector3 GetFirstIllegalNodeOrEdgePosition();  // the largest float in all three without one
};
