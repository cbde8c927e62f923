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

// Accompanies the reading of a file. It knows the path to the current value, for error messages, and finds
// the objects to which references lead.
class FieldReader {
  public:
    // In content files, each mistake is logged as an error, and so are unknown keys. Saved files may come
    // from another version or from a damaged disk. For them, unknown keys are ignored, and unsuitable values
    // are skipped and listed in `mistakes`.
    explicit FieldReader(std::string file) : m_File(std::move(file)) {}
    static FieldReader ForSavedFile() { return FieldReader(""); }

    // Reports "path: message". The reading continues.
    void Error(std::string_view message);
    int ErrorCount() const { return m_Errors; }
    bool IsSavedFile() const { return m_File.empty(); }
    std::vector<std::string> mistakes;

    // While it exists, error messages contain this key or index. The text of the key has to outlive it.
    class PathScope {
      public:
        PathScope(FieldReader& reader, std::variant<std::string_view, size_t> keyOrIndex) : m_Reader(reader) {
            reader.m_Path.push_back(keyOrIndex);
        }
        ~PathScope() { m_Reader.m_Path.pop_back(); }
        PathScope(const PathScope&) = delete;
        PathScope& operator=(const PathScope&) = delete;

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
    void ReportMissingReference(std::string_view message);
    int MissingReferenceCount() const { return m_MissingReferences; }

  private:
    std::string m_File;
    std::vector<std::variant<std::string_view, size_t>> m_Path;
    int m_Errors = 0;
    int m_MissingReferences = 0;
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
        original.GetControlBlock()->copyMapIndex = static_cast<uint32_t>(m_Pairs.size());
        m_Pairs.push_back({&original, &copy});
    }
    Entity* Find(const Entity& original) const {
        // The index may come from an earlier map.
        const uint32_t index = original.GetControlBlock()->copyMapIndex;
        return index < m_Pairs.size() && m_Pairs[index].original == &original ? m_Pairs[index].copy : nullptr;
    }

  private:
    struct Pair {
        const Entity* original;
        Entity* copy;
    };
    std::vector<Pair> m_Pairs;
};

}  // namespace engine
