#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "physics/debug/SimulationHistory.h"
#include "physics/world/IWorldListener.h"

namespace KeloPhysics {

// A developer's instrument: writes down every step of a run, and compares the next run of the same scene with
// it, to the last bit.
class DeterminismLog : public engine::Component, public IWorldListener {
    FIELDS(DeterminismLog)
    enum class Mode { Idle = 0, Record = 1, VerifyIdentity = 2 };

    // Records when there is nothing to compare with yet.
    Mode mode = Mode::VerifyIdentity;
    uint32_t minNumberOfFramesToSave = 10;  // a run has to be longer

    SimulationHistory history;
    std::optional<SimulationHistory> loadedHistory;  // of an earlier run, while there is more to compare
    int lastFrameCompared = -1;

    // The log of the scene, or none: then events cost nothing.
    static DeterminismLog* instance();
    static void LogEvent(const WorldObject* object, EventType eventType);

    void Created() override;
    void Destroyed() override;
    void BeforeStep() override {}
    void AfterWorldCleared() override;
    void AfterWorldFrameUpdate() override { CompareAvailableFrames(); }
    void AfterWorldFixedUpdate() override;

    // Saves what was recorded and starts over; so do the persistent ids.
    void MaybeSaveAndClear();
    void DeleteLog();
    static std::string FileName();
    static void LogToFileRaw(const std::string& fileName, std::string_view message);  // at its end
    // From the first to the last index, both included. Differences go to the engine's log.
    static bool CompareFrames(SimulationHistory& a, SimulationHistory& b, int startFrame, int endFrame);

  private:
    void Init();
    void CompareAvailableFrames();

    std::optional<Mode> m_OriginalMode;
    bool m_ToldDifference = false;
};

}  // namespace KeloPhysics
