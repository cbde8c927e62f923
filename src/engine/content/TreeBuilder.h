#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/content/FieldReader.h"

namespace engine {

class Scene;

// Looks for the file only if the template isn't loaded yet, because the same few buttons occur a thousand
// times when the game starts.
bool TemplateExists(const std::string& contentName);
// The first call for a template returns its tree for direct use, which saves a copy. Most windows are used in
// only one place. Later calls return null, and the template has to be copied.
SceneObject* TakeFreshTemplate(const std::string& contentName);
// Makes the template's own tree active, as part of Scene::Persistent(). If the template is needed again, it
// is built again.
void ActivateTemplate(SceneObject& original);

// Creates object trees from content files. First it creates all objects and components of a file, then it
// reads their fields. So a reference can lead to any object in the file.
class TreeBuilder {
  public:
    static bool FillScene(Scene& scene, const std::string& contentName);
    static SceneObject* BuildTemplate(const std::string& contentName, int* errorCount = nullptr);

    static void Activate(SceneObject& original);

  private:
    explicit TreeBuilder(const std::string& contentName);

    SceneObject* Build(const Json& json, Scene& scene, SceneObject* parent);
    SceneObject& MakeObject(const Json& json, Scene& scene, SceneObject* parent);
    static void Move(SceneObject& tree, Scene& scene, SceneObject* parent);
    void AddComponents(const Json& json, SceneObject& object);
    void ReadTree(const Json& json, SceneObject& object);
    void ReadSettings(const Json& json, SceneObject& object, bool isChange);
    bool ReadSetting(const std::string& key, const Json& value, SceneObject& object);
    void ReadComponent(const Json& json, Component& component);
    void ReadChanges(const Json& json, SceneObject& object);

    FieldReader m_Reader;
    // The objects of all children, by their entries in the file.
    std::unordered_map<const Json*, SceneObject*> m_Built;
};

}  // namespace engine
