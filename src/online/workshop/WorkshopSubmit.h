#pragma once

#include <string>
#include <vector>

#include "bridge/NodePlacement.h"
#include "engine/core/Files.h"
#include "foundation/ScopedState.h"
#include "records/level/WorkshopProxy.h"

struct SandboxLayoutData;

// The current level's entry in the workshop, the checks that it has to pass before it is published, and its
// upload.
class WorkshopSubmit {
  public:
    static constexpr int MIN_CHARS_IN_TITLE = 3;
    static constexpr const char* DEFAULT_TITLE = "";
    static constexpr const char* DEFAULT_DESCRIPTION = "";

    static inline LevelScoped<std::string> m_Id{};  // empty for a level that was never published
    static inline LevelScoped<std::string> m_LeaderboardId{};
    static inline LevelScoped<std::string> m_Title{};
    static inline LevelScoped<std::string> m_Description{};
    static inline LevelScoped<std::vector<std::string>> m_Tags{};
    static inline LevelScoped<bool> m_AutoPlay{false};
    // Publishes the level as a new item although it has an id. The old id stays until the service has sent a
    // new one.
    static inline LevelScoped<bool> m_ForceCreate{false};

    // A level can be published only after a test run has solved it. Panel_WorkshopSubmit starts that run, the
    // run stores its verdict here, and the editor submits the level once its camera is back.
    static inline LevelScoped<bool> m_RunSimulationBeforeSubmit{false};  // true until the run ends
    static inline LevelScoped<bool> m_RanSimulation{false};  // true until the editor has read the verdict
    static inline LevelScoped<bool> m_SimulationPassed{false};

    static void Init();
    static void Reset();
    static WorkshopProxy Serialize();
    static void Deserialize(const WorkshopProxy& proxy);

    static void SetTags(bool autoPlay);
    static void Submit(const engine::Bytes& previewBytes, const SandboxLayoutData& layout);
    static void OnSubmitComplete(const std::string& itemId, const std::string& leaderboardId,
                                 const std::string& failureMessage);
    // Stores the ids here and in the level's file.
    static void SaveIds(const std::string& itemId, const std::string& leaderboardId);
    static void SaveLevelIfNamed();

    static bool VehiclesInLevel();
    static bool BridgeInLevel();
    static bool BridgeHasIllegalNodePlacement() { return NodePlacement::IsIllegal(); }
    static engine::Vector3 GetFirstIllegalNodeOrEdgePosition() {
        return NodePlacement::FirstIllegalPosition();
    }
};
