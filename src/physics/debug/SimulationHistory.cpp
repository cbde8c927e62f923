/*
 * Keeps the frames of a run, converts them to bytes and back, and describes how two frames differ.
 * CreateNewFrame stamps the open frame and starts another; ToBytes writes the complete ones, and
 * FromBytes rebuilds them through Reader. The Write functions and the Read functions form one file
 * format: a field added, removed or moved in one has to change in the other as well, and files
 * saved before can't be read correctly any more. For a comparison, PrepForComparison must run on
 * both frames before IsIdenticalTo and LogDifferences.
 */
#include "physics/debug/SimulationHistory.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/core/EnumNames.h"
#include "engine/scene/SceneObject.h"
#include "foundation/ByteSerializer.h"
#include "physics/world/World.h"
#include "physics/world/WorldObject.h"

namespace KeloPhysics {

using engine::Bytes;

namespace {

// The shortest text that reads back as the same number.
std::string TextOf(float value) {
    char text[32];
    // to_chars writes no terminating zero, so the string is built up to the end that it returns.
    return std::string(text, std::to_chars(text, text + sizeof text, value).ptr);
}

// Lets the loops in LogDifferences run to the end of the longer list. An event missing on one side
// is then shown as "#0 Invalid".
template <class T>
T ItemOrDefault(const std::vector<T>& list, size_t i) {
    return i < list.size() ? list[i] : T();
}

template <class T>
void LogCounts(const char* what, const std::vector<T>& mine, const std::vector<T>& others,
               std::vector<std::string>& log) {
    if (mine.size() == others.size()) return;
    log.push_back(std::string("Num ") + what + " different: " + std::to_string(mine.size()) + " vs " +
                  std::to_string(others.size()));
}

// Names the objects of both sides, because the same index may hold different objects if the lists
// are in different order.
template <class T>
std::string Difference(const char* what, size_t i, const T& mine, const T& other) {
    return what + std::string(" @") + std::to_string(i) + " at " + mine.dataString() + " offset from #" +
           std::to_string(other.objectId) + " " + (mine.pos - other.pos).ToString(8);
}

void Write(Bytes& bytes, Vector2s v) {
    ByteSerializer::SerializeFloat(bytes, v.x);
    ByteSerializer::SerializeFloat(bytes, v.y);
}

void Write(Bytes& bytes, const EventData& event) {
    ByteSerializer::SerializeInt(bytes, static_cast<int>(event.type));
    ByteSerializer::SerializeInt(bytes, event.objectId);
    ByteSerializer::SerializeInt(bytes, event.chronologicalIndex);
    ByteSerializer::SerializeString(bytes, event.objectName);
}

void Write(Bytes& bytes, const NodeData& node) {
    ByteSerializer::SerializeInt(bytes, node.objectId);
    ByteSerializer::SerializeFloat(bytes, node.invMass);
    Write(bytes, node.pos);
    Write(bytes, node.oldPos);
}

void Write(Bytes& bytes, const MotionData& motion) {
    ByteSerializer::SerializeInt(bytes, motion.objectId);
    Write(bytes, motion.pos);
    Write(bytes, motion.oldPos);
}

// The count goes first, since Reader has no other way to tell where a list ends.
template <class T>
void Write(Bytes& bytes, const std::vector<T>& list) {
    ByteSerializer::SerializeUInt(bytes, static_cast<uint32_t>(list.size()));
    for (const T& item : list) Write(bytes, item);
}

void Write(Bytes& bytes, const FrameData& frame) {
    ByteSerializer::SerializeFloat(bytes, frame.timeElapsed);
    ByteSerializer::SerializeFloat(bytes, frame.deltaTime);
    Write(bytes, frame.events);
    Write(bytes, frame.nodes);
    Write(bytes, frame.motions);
}

// Goes through the bytes; running out of them throws.
struct Reader {
    std::span<const uint8_t> bytes;
    size_t offset = 0;

    void Read(int& value) { value = ByteSerializer::DeserializeInt(bytes, offset); }
    void Read(float& value) { value = ByteSerializer::DeserializeFloat(bytes, offset); }
    void Read(std::string& value) { value = ByteSerializer::DeserializeString(bytes, offset); }
    // The comma operator works from left to right, so the fields are read in the order in which
    // they were written. Function arguments would not guarantee that.
    void Read(Vector2s& v) { Read(v.x), Read(v.y); }
    void Read(EventType& type) {
        type = static_cast<EventType>(ByteSerializer::DeserializeInt(bytes, offset));
    }
    void Read(EventData& event) {
        Read(event.type), Read(event.objectId), Read(event.chronologicalIndex), Read(event.objectName);
    }
    void Read(NodeData& node) { Read(node.objectId), Read(node.invMass), Read(node.pos), Read(node.oldPos); }
    void Read(MotionData& motion) { Read(motion.objectId), Read(motion.pos), Read(motion.oldPos); }
    void Read(FrameData& frame) {
        Read(frame.timeElapsed), Read(frame.deltaTime);
        Read(frame.events), Read(frame.nodes), Read(frame.motions);
    }
    template <class T>
    void Read(std::vector<T>& list) {
        // The count is not trusted with memory: a wrong one runs out of bytes first.
        for (uint32_t left = ByteSerializer::DeserializeUInt(bytes, offset); left > 0; left--)
            Read(list.emplace_back());
    }
};

}  // namespace

// The id and a copy of the name are taken now, so the event doesn't depend on the object later.
// Null and objects no longer alive get -1 and are thus sorted before all objects with ids from 0.
// The name is saved but takes no part in comparisons.
EventData::EventData(const WorldObject* object, EventType eventType, int chronologicalIndex)
    : type(eventType),
      objectId(object && object->IsAlive() ? object->persistentId() : -1),
      chronologicalIndex(chronologicalIndex),
      objectName(object && object->IsAlive() ? object->Object().name : "null") {}

std::string EventData::dataString() const {
    return "#" + std::to_string(objectId) + " " + engine::NameOf(type);
}

// Objects 3 and 7 give -1; for the same object, indexes 5 and 2 give 3. Ids are compared rather
// than subtracted, as the difference of two arbitrary ints could overflow.
int EventData::Comparison(const EventData& a, const EventData& b) {
    return a.objectId != b.objectId ? (a.objectId < b.objectId ? -1 : 1)
                                    : a.chronologicalIndex - b.chronologicalIndex;
}

std::string NodeData::dataString() const {
    return "#" + std::to_string(objectId) + " " + pos.ToString();
}

std::string MotionData::dataString() const {
    return "#" + std::to_string(objectId) + " " + pos.ToString();
}

void FrameData::PrepForComparison() {
    // std::sort may swap equal elements, but there are none as long as each event of a frame has
    // its own index.
    std::sort(events.begin(), events.end(),
              [](const EventData& a, const EventData& b) { return EventData::Comparison(a, b) < 0; });
}

// There is no tolerance for the times, and lists must agree in length and order. Since events are
// sorted by object and then by time, two events of one object in swapped order still count as a
// difference if their types differ.
bool FrameData::IsIdenticalTo(const FrameData& other) const {
    return timeElapsed == other.timeElapsed && deltaTime == other.deltaTime && events == other.events &&
           nodes == other.nodes && motions == other.motions;
}

void FrameData::LogDifferences(const FrameData& other, std::vector<std::string>& log) const {
    const auto logTimes = [&log](const char* what, float mine, float others) {
        // TextOf gives enough digits to tell any two different floats apart, even if they differ
        // only in the last bit.
        if (mine != others) log.push_back(what + TextOf(mine) + " vs " + TextOf(others));
    };
    logTimes("Delta time difference: ", deltaTime, other.deltaTime);
    logTimes("Elapsed time difference: ", timeElapsed, other.timeElapsed);

    LogCounts("events", events, other.events, log);
    // Events are paired by index. One additional event shifts those behind it, so a single cause
    // can give many lines; the first one is the most telling.
    for (size_t i = 0; i < std::max(events.size(), other.events.size()); i++) {
        const EventData mine = ItemOrDefault(events, i), others = ItemOrDefault(other.events, i);
        if (mine == others) continue;
        log.push_back("Event #" + std::to_string(i) + " different: " + mine.dataString() + " vs " +
                      others.dataString());
    }
    LogCounts("nodes", nodes, other.nodes, log);
    for (size_t i = 0; i < std::max(nodes.size(), other.nodes.size()); i++) {
        const NodeData mine = ItemOrDefault(nodes, i), others = ItemOrDefault(other.nodes, i);
        if (mine == others) continue;
        log.push_back(Difference("Node", i, mine, others) + " invMass: " + TextOf(mine.invMass) + " vs " +
                      TextOf(others.invMass));
    }
    LogCounts("motions", motions, other.motions, log);
    for (size_t i = 0; i < std::max(motions.size(), other.motions.size()); i++) {
        const MotionData mine = ItemOrDefault(motions, i), others = ItemOrDefault(other.motions, i);
        if (!(mine == others)) log.push_back(Difference("Motion", i, mine, others));
    }
}

void SimulationHistory::CreateNewFrame() {
    // The stamps have to be set before the new frame is added, because currentFrame() is the last
    // one in the list. Without a world, deltaTime stays 0.
    currentFrame().timeElapsed = World::timeElapsedSafe();
    if (const World* world = World::instance()) currentFrame().deltaTime = world->settings.frameDeltaTime;
    frames.emplace_back();
}

Bytes SimulationHistory::ToBytes() const {
    Bytes bytes;
    // Same layout as a list of frames, which is how FromBytes reads it, but without the open
    // frame: of 3 frames, the count is 2 and frames 0 and 1 follow. There must be at least the
    // open frame, or the subtraction wraps around.
    ByteSerializer::SerializeUInt(bytes, static_cast<uint32_t>(frames.size() - 1));
    for (size_t i = 0; i + 1 < frames.size(); i++) Write(bytes, frames[i]);
    return bytes;
}

std::optional<SimulationHistory> SimulationHistory::FromBytes(std::span<const uint8_t> bytes) {
    SimulationHistory history;
    // A new history starts with one open frame, and reading appends. Without this, all loaded
    // frames would be off by one. A loaded history therefore has no open frame at its end.
    history.frames.clear();
    Reader reader{bytes};
    try {
        reader.Read(history.frames);
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
    // Bytes left over mean that the data has another layout, even though reading didn't fail.
    if (reader.offset != bytes.size()) return std::nullopt;
    return history;
}

}  // namespace KeloPhysics
