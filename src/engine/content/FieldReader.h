#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {

class Component;
class Json;
class SceneObject;

// Accompanies the reading of a file. It knows the current place in the file, for error messages, and finds
// the objects to which references lead.
class FieldReader {
  public:
    // In content files, each mistake is logged as an error, and so are unknown keys. Saved files may come
    // from another version or from a damaged disk. For them, unknown keys are ignored, and unsuitable values
    // are skipped and listed in `mistakes`.
    explicit FieldReader(std::string file) : m_File(std::move(file)) {}
    static FieldReader OfSavedFile() { return FieldReader(""); }

    // Reports "place: message". The reading continues.
    void Error(std::string_view message);
    int ErrorCount() const { return m_Errors; }
    bool IsOfSavedFile() const { return m_File.empty(); }
    std::vector<std::string> mistakes;

    // While a Step exists, error messages name this key or index as the current place. The text of the key
    // has to outlive the Step.
    class Step {
      public:
        Step(FieldReader& reader, std::variant<std::string_view, size_t> keyOrIndex) : m_Reader(reader) {
            reader.m_Place.push_back(keyOrIndex);
        }
        ~Step() { m_Reader.m_Place.pop_back(); }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

      private:
        FieldReader& m_Reader;
    };

    // A reference is the path of an object. It starts below the object that has the field ("Body/Wheel"), or
    // below the outermost object of the file ("/Body"). "." means the object itself. Paths that start with
    // "templates/", "panels/", "themes/" or "vehicles/" mean a template.
    SceneObject* root = nullptr;
    SceneObject* owner = nullptr;
    bool isPanel = false;  // if a file leaves out a reference, it leads to the widget with the field's name
    SceneObject* Resolve(std::string_view path);  // reports an error and returns null if there is none
    // Returns the object below the root that has this name, is accepted by `fits` and is the fewest levels
    // down. If there are two on the same level, that is an error.
    SceneObject* FindNearest(std::string_view name, bool (*fits)(SceneObject&));
    // Reports a reference that leads nowhere. A panel with such a reference is never shown.
    void Misses(std::string_view message);
    int MissCount() const { return m_Misses; }

  private:
    std::string m_File;
    std::vector<std::variant<std::string_view, size_t>> m_Place;
    int m_Errors = 0;
    int m_Misses = 0;
};

// Accompanies the writing of a record.
class FieldWriter {
  public:
    SceneObject* root = nullptr;
    // Leaves out fields with default values, for texts that people read. A record inside of another must then
    // have the default values of its own type there.
    bool leavesOutDefaults = false;
    std::string PathTo(const SceneObject* target) const;
};

// Finds the copy of each object and component while a tree is being copied.
class CopyMap {
  public:
    void Add(const Entity& original, Entity& copy) {
        original.GetControlBlock()->placeInCopyMap = static_cast<uint32_t>(m_Pairs.size());
        m_Pairs.push_back({&original, &copy});
    }
    Entity* Find(const Entity& original) const {
        // The place may come from an earlier map.
        const uint32_t place = original.GetControlBlock()->placeInCopyMap;
        return place < m_Pairs.size() && m_Pairs[place].original == &original ? m_Pairs[place].copy : nullptr;
    }

  private:
    struct Pair {
        const Entity* original;
        Entity* copy;
    };
    std::vector<Pair> m_Pairs;
};

}  // namespace engine
