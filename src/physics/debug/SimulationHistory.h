#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "physics/math/Vector2s.h"

namespace KeloPhysics {

class WorldObject;

// The events that a history records beside positions. The numbers are stored in files.
enum class EventType {
    Invalid = 0,
    Wake = 1,
    FirstFrame = 2,
    Enable = 3,
    Disable = 4,
    Destroy = 5,
    AddToWorld = 6,
    NodeSplit = 7,
    EdgeBreak = 8,
    PickUpCheckpoint = 9,
    EventTimelineStartSimulation = 10,
    WaterDrag = 11,
    LevelFail = 12,
    AllEnginesStop = 13,
};

// Something that happened to an object. Events of the same type and object count as equal.
struct EventData {
    EventType type = EventType::Invalid;
    int objectId = 0;
    int chronologicalIndex = 0;  // its index among the events of its frame
    std::string objectName;

    EventData() = default;
    EventData(const WorldObject* object, EventType eventType, int chronologicalIndex);

    std::string dataString() const;  // "#12 EdgeBreak"
    // By object, then by time.
    static int Comparison(const EventData& a, const EventData& b);
    friend bool operator==(const EventData& a, const EventData& b) {
        return a.type == b.type && a.objectId == b.objectId;
    }
};

// A node after a step.
struct NodeData {
    int objectId = 0;
    float invMass = 0.0f;
    Vector2s pos;
    Vector2s oldPos;

    std::string dataString() const;  // "#12 [1.5000, 0.0000]"
    friend bool operator==(const NodeData&, const NodeData&) = default;
};

// A rigid body after a step.
struct MotionData {
    int objectId = 0;
    Vector2s pos;
    Vector2s oldPos;

    std::string dataString() const;
    friend bool operator==(const MotionData&, const MotionData&) = default;
};

// The state of the world after one step, with what happened since the step before.
struct FrameData {
    float timeElapsed = 0.0f;
    float deltaTime = 0.0f;
    std::vector<EventData> events;
    std::vector<NodeData> nodes;
    std::vector<MotionData> motions;

    // Sorts the events by object, because it doesn't matter in which order different objects had theirs.
    void PrepForComparison();
    bool IsIdenticalTo(const FrameData& other) const;
    // A line for each difference from the same frame of an earlier run.
    void LogDifferences(const FrameData& other, std::vector<std::string>& log) const;
};

// All steps of a run. DeterminismLog saves it in a file and compares it with that of a later run.
struct SimulationHistory {
    // The last frame is still being filled.
    std::vector<FrameData> frames{1};

    FrameData& currentFrame() { return frames.back(); }
    // Stamps the current frame with the world's time and opens the next one.
    void CreateNewFrame();
    void Clear() { frames.assign(1, {}); }

    // The complete frames only.
    engine::Bytes ToBytes() const;
    // Returns nothing if the bytes are no history.
    static std::optional<SimulationHistory> FromBytes(std::span<const uint8_t> bytes);
};

}  // namespace KeloPhysics
