#pragma once

#include <string>
#include <vector>

#include "bridge/NodePlacement.h"
#include "engine/core/Files.h"
#include "foundation/Lives.h"
#include "records/level/WorkshopProxy.h"

struct SandboxLayoutData;

// Who the current level is on the workshop, whether the workshop would take it, and its way there.
class WorkshopSubmit {
  public:
    static constexpr int MIN_CHARS_IN_TITLE = 3;
    static constexpr const char* DEFAULT_TITLE = "";
    static constexpr const char* DEFAULT_DESCRIPTION = "";

    static inline OfLevel<std::string> m_Id{};  // empty for a level that was never published
    static inline OfLevel<std::string> m_LeaderboardId{};
    static inline OfLevel<std::string> m_Title{};
    static inline OfLevel<std::string> m_Description{};
    static inline OfLevel<std::vector<std::string>> m_Tags{};
    static inline OfLevel<bool> m_AutoPlay{false};
    // It goes up as a new item although it has an id, and keeps that until there is a new one.
    static inline OfLevel<bool> m_ForceCreate{false};

    // The run that proves a level can be solved. The dialog starts it, the run leaves its verdict here, and
    // the editor submits the level once its camera is back.
    static inline OfLevel<bool> m_RunSimulationBeforeSubmit{false};  // until the run ends
    static inline OfLevel<bool> m_RanSimulation{false};              // until the editor has seen the verdict
    static inline OfLevel<bool> m_SimulationPassed{false};

    static void Init();
    static void Reset();
    static WorkshopProxy Serialize();
    static void Deserialize(const WorkshopProxy& proxy);

    static void SetTags(bool autoPlay);
    static void Submit(const engine::Bytes& previewBytes, const SandboxLayoutData& layout);
    static void OnSubmitComplete(const std::string& itemId, const std::string& leaderboardId,
                                 const std::string& failureMessage);
    static void KeepIds(const std::string& itemId, const std::string& leaderboardId);  // also in its file
    static void SaveLevelIfNamed();

    static bool VehiclesInLevel();
    static bool BridgeInLevel();
    static bool BridgeHasIllegalNodePlacement() { return NodePlacement::IsIllegal(); }
    static engine::Vector3 GetFirstIllegalNodeOrEdgePosition() {
        return NodePlacement::FirstIllegalPosition();
    }
};
