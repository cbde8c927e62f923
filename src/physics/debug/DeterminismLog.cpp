/*
 * Collects each fixed step of the world in `history` and, in VerifyIdentity mode, compares it with
 * a history loaded from the scene's file. LogEvent puts events into the open frame as they occur,
 * AfterWorldFixedUpdate adds nodes and bodies and closes the frame, and CompareAvailableFrames
 * checks closed frames later. When the world is cleared or the log destroyed, MaybeSaveAndClear
 * saves a Record run and resets the state for the next one. The mode decides about saving and
 * loading only: frames are collected in Idle, too.
 */
#include "physics/debug/DeterminismLog.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "foundation/scene/OrderedBehaviour.h"
#include "foundation/scene/PersistentIdRegistry.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Common::Determinism::OrderedBehaviour;
using Common::Determinism::PersistentIdRegistry;
using Kelo::Physics::NodePtr;

FIELDS_OF(DeterminismLog, mode, minNumberOfFramesToSave)

namespace {

engine::Ref<DeterminismLog>& CachedLog() {
    static engine::Ref<DeterminismLog> log = engine::Scene::Find<DeterminismLog>();
    return log;
}

// The old position is derived: pos (2, 0) with vel (0.5, 0) gives (1.5, 0). So a difference in
// velocity alone also shows up in a comparison.
NodeData Record(const Kelo::Physics::NodeHandle& node) {
    const Kelo::Physics::Solver::SolverNode& record = node.solverNode();
    const Node* sceneNode = node.sceneNodeComponent;
    return {sceneNode ? sceneNode->persistentId() : -1, record.invMass, record.pos, record.pos - record.vel};
}

MotionData Record(const Rigidbody& body) {
    const Kelo::Physics::Solver::Motion& motion = body.motion();
    return {body.persistentId(), motion.com, motion.com - motion.linVel};
}

const char* Announcement(DeterminismLog::Mode mode) {
    switch (mode) {
        case DeterminismLog::Mode::Record:
            return "Recording for Determinism";
        case DeterminismLog::Mode::VerifyIdentity:
            return "Verifying Determinism";
        default:
            return "DeterminismLog inactive.";
    }
}

}  // namespace

// The scene is searched only once, because every event of every object comes through here. A log that is
// created later makes itself known.
DeterminismLog* DeterminismLog::instance() {
    return CachedLog();
}

void DeterminismLog::LogEvent(const WorldObject* object, EventType eventType) {
    DeterminismLog* log = instance();
    if (!log) return;
    // Before the first step of a run, the objects of the last run are destroyed. Neither run records that.
    if (eventType <= EventType::Destroy && log->history.frames.size() == 1) return;
    // The index is the number of events so far: the third event of a frame gets 2. Sorting needs
    // it to keep the events of one object in order.
    std::vector<EventData>& events = log->history.currentFrame().events;
    events.emplace_back(object, eventType, static_cast<int>(events.size()));
}

void DeterminismLog::Created() {
    CachedLog() = this;
    // Must come before Init, which may turn VerifyIdentity into Record. MaybeSaveAndClear returns
    // to this mode for the next run.
    m_OriginalMode = mode;
    if (World* world = World::instance()) world->worldListeners.push_back(this);
    Init();
}

void DeterminismLog::Destroyed() {
    if (World* world = World::instance())
        std::erase(world->worldListeners, static_cast<IWorldListener*>(this));
    MaybeSaveAndClear();
}

std::string DeterminismLog::FileName() {
    std::string name = engine::Scene::Current().Path();
    std::replace_if(
        name.begin(), name.end(), [](char c) { return c == '/' || c == '\\'; }, '_');
    return name + "_history.dat";
}

void DeterminismLog::LogToFileRaw(const std::string& fileName, std::string_view message) {
    engine::WriteTextFile(fileName, engine::ReadTextFile(fileName).value_or("").append(message));
}

void DeterminismLog::Init() {
    if (mode != Mode::VerifyIdentity) return;
    // Bytes that are no history count like a missing file: the run is recorded instead.
    if (const auto bytes = engine::ReadFile(FileName())) loadedHistory = SimulationHistory::FromBytes(*bytes);
    if (!loadedHistory) mode = Mode::Record;
}

void DeterminismLog::AfterWorldCleared() {
    MaybeSaveAndClear();
    Init();
}

void DeterminismLog::AfterWorldFixedUpdate() {
    const World* world = World::instance();
    if (!world) return;
    if (history.frames.size() == 1) engine::LogInfo(Announcement(mode));
    FrameData& frame = history.currentFrame();
    // Nodes and bodies are compared by their place in these lists, so their order in the world
    // matters as much as their values.
    for (const NodePtr& node : world->nodeHandles) frame.nodes.push_back(Record(*node));
    for (const auto& body : world->bodies) frame.motions.push_back(Record(*body));
    // Has to be last: adding a frame can move the others in memory, after which `frame` is no
    // longer valid.
    history.CreateNewFrame();
}

void DeterminismLog::MaybeSaveAndClear() {
    // The size includes the open frame. With a minimum of 10, ten complete steps make 11 frames
    // and are saved.
    if (mode == Mode::Record && history.frames.size() > minNumberOfFramesToSave &&
        !engine::WriteFile(FileName(), history.ToBytes()))
        engine::LogError("Couldn't write " + FileName());
    history.Clear();
    mode = m_OriginalMode.value_or(mode);
    loadedHistory.reset();
    m_IsDifferenceReported = false;
    lastFrameCompared = -1;

    // The next run has to start with the same ids.
    PersistentIdRegistry::instance().Clear();
    for (OrderedBehaviour* component : engine::Scene::FindAll<OrderedBehaviour>())
        component->VerifyOrGetNewId();
}

void DeterminismLog::DeleteLog() {
    MaybeSaveAndClear();
    // The call above may just have written this file, so deleting has to follow it.
    if (engine::FileExists(FileName()) && !engine::DeleteFile(FileName()))
        return engine::LogError("Error: Couldn't delete the log file.");
    engine::LogInfo("Log file deleted or doesn't exist.");
    Init();
}

void DeterminismLog::CompareAvailableFrames() {
    if (!loadedHistory) return;
    const int numLoaded = static_cast<int>(loadedHistory->frames.size());
    // Every loaded frame is complete, but the last one in `history` is still open, hence -1 and
    // -2. With 300 loaded frames and 5 in `history`, frames 0 to 3 can be compared. Before the
    // first step this gives -1, and nothing is compared.
    const int endFrame = std::min(numLoaded - 1, static_cast<int>(history.frames.size()) - 2);
    if (lastFrameCompared >= endFrame) return;
    const bool isIdentical = CompareFrames(history, *loadedHistory, lastFrameCompared + 1, endFrame);
    lastFrameCompared = endFrame;
    if (isIdentical) {
        engine::LogInfo("Frame #" + std::to_string(endFrame) + " OK");
    } else if (!std::exchange(m_IsDifferenceReported, true)) {
        engine::LogWarning("Simulation different from previous runs.");
    }
    // True while loaded frames are left. After the last one the loaded history is dropped, which
    // ends the comparison for this run.
    if (numLoaded != lastFrameCompared + 1) return;
    engine::LogInfo("Compared all available frames OK.");
    loadedHistory.reset();
}

// Sorts the events of both histories in place, so neither can be const. It goes on after a
// difference, so that each differing frame gets its own warning.
bool DeterminismLog::CompareFrames(SimulationHistory& a, SimulationHistory& b, int startFrame, int endFrame) {
    bool areIdentical = true;
    for (int i = startFrame; i <= endFrame; i++) {
        a.frames[i].PrepForComparison();
        b.frames[i].PrepForComparison();
        if (a.frames[i].IsIdenticalTo(b.frames[i])) continue;
        areIdentical = false;
        std::vector<std::string> lines{"Frame #" + std::to_string(i) + " (up to #" +
                                       std::to_string(endFrame) + ") has differences:"};
        a.frames[i].LogDifferences(b.frames[i], lines);
        std::string message;
        for (const std::string& line : lines) message += line + "\r\n";
        engine::LogWarning(message + "-----------------");
    }
    return areIdentical;
}

}  // namespace KeloPhysics
