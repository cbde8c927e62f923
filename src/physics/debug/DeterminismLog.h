#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "physics/debug/SimulationHistory.h"
#include "physics/world/IWorldListener.h"

namespace KeloPhysics {

// For developers: records every step of a run, and compares the next run of the scene with it, bit by bit.
class DeterminismLog : public engine::Component, public IWorldListener {
    FIELDS(DeterminismLog)
    enum class Mode { Idle = 0, Record = 1, VerifyIdentity = 2 };

    // If there is no earlier run to compare with, VerifyIdentity turns into Record.
    Mode mode = Mode::VerifyIdentity;
    uint32_t minNumberOfFramesToSave = 10;  // only longer runs are saved

    SimulationHistory history;
    std::optional<SimulationHistory> loadedHistory;  // of an earlier run, while there is more to compare
    int lastFrameCompared = -1;

    // The log of the scene, or null. Without a log, LogEvent does nothing.
    static DeterminismLog* instance();
    static void LogEvent(const WorldObject* object, EventType eventType);

    void Created() override;
    void Destroyed() override;
    void BeforeStep() override {}
    void AfterWorldCleared() override;
    void AfterWorldFrameUpdate() override { CompareAvailableFrames(); }
    void AfterWorldFixedUpdate() override;

    // Saves what was recorded and starts a new recording. Persistent ids start from the beginning, too.
    void MaybeSaveAndClear();
    void DeleteLog();
    static std::string FileName();
    static void LogToFileRaw(const std::string& fileName, std::string_view message);  // appends the message
    // Compares the steps from the first to the last index, both included. Differences go to the engine's log.
    static bool CompareFrames(SimulationHistory& a, SimulationHistory& b, int startFrame, int endFrame);

  private:
    void Init();
    void CompareAvailableFrames();

    std::optional<Mode> m_OriginalMode;
    bool m_IsDifferenceReported = false;
};

}  // namespace KeloPhysics
