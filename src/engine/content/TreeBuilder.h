#pragma once

#include <string>
#include <string_view>

#include "engine/content/FieldReader.h"

namespace engine {

class Scene;

// Asks the disk only about one that isn't loaded: a start meets the same few buttons a thousand times.
bool TemplateExists(const std::string& contentName);
// The template's own tree for who needs it first, and none for all others, who copy. Most windows stand in
// one place only, and are never copied.
SceneObject* TakeFreshTemplate(const std::string& contentName);
// Brings a template itself to life, beside all scenes. Who asks for it again gets a new one.
void WakeTemplate(SceneObject& original);

// Makes object trees from content files. First all objects and components of the file come to be, then their
// fields are read, so that references reach whatever stands in the file.
class TreeBuilder {
  public:
    static bool FillScene(Scene& scene, const std::string& contentName);
    static SceneObject* BuildTemplate(const std::string& contentName, int* errorCount = nullptr);

    static void Wake(SceneObject& original);

  private:
    explicit TreeBuilder(const std::string& contentName);

    SceneObject* Build(const Json& json, Scene& scene, SceneObject* parent);
    SceneObject& MakeObject(const Json& json, Scene& scene, SceneObject* parent);
    static void Move(SceneObject& tree, Scene& scene, SceneObject* parent);
    void AddComponents(const Json& json, SceneObject& object);
    void ReadTree(const Json& json, SceneObject& object);
    void ReadSettings(const Json& json, SceneObject& object, bool isChange);
    void ReadComponent(const Json& json, Component& component);
    void ReadChanges(const Json& json, SceneObject& object);

    FieldReader m_Reader;
    std::unordered_map<const Json*, SceneObject*> m_Built;  // the children, by their entries
};

}  // namespace engine
