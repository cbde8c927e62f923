#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

class Component;
class Json;
class SceneObject;

// Goes along while values are read, and knows where in which file it stands.
class FieldReader {
  public:
    // In content, each mistake is an error in the log, and a key that nobody knows is one. Saved files come
    // from other versions, and from disks that fail: unknown keys are skipped, and what doesn't fit is left
    // out and listed in `mistakes`.
    explicit FieldReader(std::string file) : m_File(std::move(file)) {}
    static FieldReader OfSavedFile() { return FieldReader(""); }

    // "place: message". The reading goes on.
    void Error(std::string_view message);
    int ErrorCount() const { return m_Errors; }
    bool IsOfSavedFile() const { return m_File.empty(); }
    std::vector<std::string> mistakes;

    // One step down into the file for as long as it lives.
    class Step {
      public:
        Step(FieldReader& reader, std::string_view key) : m_Reader(reader) {
            reader.m_Place.emplace_back(key);
        }
        Step(FieldReader& reader, size_t index) : Step(reader, std::to_string(index)) {}
        ~Step() { m_Reader.m_Place.pop_back(); }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

      private:
        FieldReader& m_Reader;
    };

    // References are written as paths of names below the object that holds them ("Body/Wheel"), below the
    // file's outermost object ("/Body"), as "." for the object itself, or as a template ("templates/car",
    // "panels/row", or a file below "themes/" or "vehicles/").
    SceneObject* root = nullptr;
    SceneObject* owner = nullptr;
    bool isPanel = false;                         // references left out look for a widget of their own name
    SceneObject* Resolve(std::string_view path);  // logs an error when there is none
    // The object of that name and kind that stands nearest below the root. Two as near as that are an error.
    SceneObject* FindNearest(std::string_view name, bool (*fits)(SceneObject&));
    // A reference found nothing.
    void Misses(std::string_view message);
    int MissCount() const { return m_Misses; }

  private:
    std::string m_File;
    std::vector<std::string> m_Place;
    int m_Errors = 0;
    int m_Misses = 0;
};

class FieldWriter {
  public:
    SceneObject* root = nullptr;
    // For texts that people read: records show only what was set. Their members have to start as each type
    // does.
    bool leavesOutDefaults = false;
    std::string PathTo(const SceneObject* target) const;
};

// Which copy stands for which object or component while a tree is copied.
class CopyMap {
  public:
    void Add(const Entity* original, Entity* copy) { m_Copies[original] = copy; }
    Entity* Find(const Entity* original) const {
        const auto found = m_Copies.find(original);
        return found == m_Copies.end() ? nullptr : found->second;
    }

  private:
    std::unordered_map<const Entity*, Entity*> m_Copies;
};

}  // namespace engine
