/*
 * Turns content files into object trees in two passes over the same JSON. Build creates the
 * objects and components and notes in m_Built which object belongs to which child entry. ReadTree
 * then follows the same entries to fill in settings, component fields and changes. The JSON has to
 * stay in place between the passes, because the addresses of its entries are the keys. FillScene
 * applies the active state at the end, while BuildTemplate leaves that to Activate.
 */
#include "engine/content/TreeBuilder.h"

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/scene/ComponentLifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

// A misspelled template is reported once, not again for every child of it that the file mentions.
bool IsTemplateMissing(const Json& json) {
    const std::string& source = json["template"].AsText();
    return !source.empty() && !TemplateExists(source);
}

// Other functions read the parts of an object: its template, components, children and changes. This one only
// reports a part of the wrong kind. Returns false if `key` doesn't name a part.
bool CheckPart(const std::string& key, const Json& value, FieldReader& reader) {
    // A part of the wrong kind still returns true, so the caller doesn't report it a second time
    // as an unknown setting.
    if (key == "components" || key == "children") {
        if (!value.IsArray()) reader.Error("wants a list");
    } else if (key == "changes") {
        if (!value.IsObject()) reader.Error("wants an object");
    } else if (key == "template" || key == "under") {
        if (!value.IsText()) reader.Error("wants a text");
    } else {
        return false;
    }
    return true;
}

// Returns `defaultValue` if the value is faulty.
template <class T>
T Read(const Json& json, FieldReader& reader, T defaultValue = {}) {
    ReadValue(defaultValue, json, reader);
    return defaultValue;
}

// A layer is given by its number or its name.
void ReadLayer(const Json& value, SceneObject& object, FieldReader& reader) {
    const int layer = value.IsInteger() ? static_cast<int>(value.AsInteger()) : LayerNumber(value.AsText());
    // Layers run from 0 to 31. With any other number the object keeps the layer it had.
    if (layer < 0 || layer >= 32) return reader.Error("knows no such layer");
    object.SetLayerOfTree(layer);
}

}  // namespace

TreeBuilder::TreeBuilder(const std::string& contentName) : m_Reader(contentName + ".json") {
    // For panels, ReadComponent also fills references by widget name, and BuildTemplate marks a
    // root that lacks some of them.
    m_Reader.isPanel = contentName.starts_with("panels/");
}

bool TreeBuilder::FillScene(Scene& scene, const std::string& contentName) {
    const Json json = LoadContentJson(contentName);
    if (!json.IsObject()) return false;
    TreeBuilder builder(contentName);
    std::vector<StrongRef<SceneObject>> objects;
    const Json& list = json["objects"];
    FieldReader::PathScope inObjects(builder.m_Reader, "objects");
    if (!list.IsArray()) builder.m_Reader.Error("wants a list");
    for (size_t i = 0; i < list.Items().size(); i++) {
        FieldReader::PathScope scope(builder.m_Reader, i);
        objects.emplace_back(builder.Build(list.Items()[i], scene, nullptr));
    }
    // Reading starts only when the objects of all entries exist, so a field in the first entry can
    // refer to an object of the last.
    for (size_t i = 0; i < objects.size(); i++) {
        FieldReader::PathScope scope(builder.m_Reader, i);
        builder.m_Reader.root = objects[i].Get();
        builder.ReadTree(list.Items()[i], *objects[i]);
    }
    // Nothing is activated before every entry is read. Objects that are no longer alive by then
    // are skipped.
    for (const StrongRef<SceneObject>& object : objects)
        if (object.IsAlive()) ComponentLifecycle::ApplyActiveState(*object);
    return true;
}

SceneObject* TreeBuilder::BuildTemplate(const std::string& contentName, int* errorCount) {
    const Json json = LoadContentJson(contentName);
    // In this case errorCount keeps the value that the caller gave it.
    if (!json.IsObject()) return nullptr;
    TreeBuilder builder(contentName);
    SceneObject* root = builder.Build(json, Scene::Templates(), nullptr);
    // "panels/Shop" names the root "Shop". Without a slash, rfind returns npos, and npos + 1 is 0,
    // so the whole name is used. A root made from a template keeps that template's name.
    if (!json.Find("name") && !json.Find("template"))
        root->name = contentName.substr(contentName.rfind('/') + 1);
    builder.m_Reader.root = root;
    builder.ReadTree(json, *root);
    if (builder.m_Reader.isPanel && builder.m_Reader.MissingReferenceCount() > 0) root->m_IsIncomplete = true;
    if (errorCount) *errorCount = builder.m_Reader.ErrorCount();
    return root;
}

SceneObject* TreeBuilder::Build(const Json& json, Scene& scene, SceneObject* parent) {
    SceneObject& object = MakeObject(json, scene, parent);
    AddComponents(json["components"], object);
    const auto& children = json["children"].Items();
    for (size_t i = 0; i < children.size(); i++) {
        FieldReader::PathScope scope(m_Reader, "children");
        FieldReader::PathScope item(m_Reader, i);
        const std::string& under = children[i]["under"].AsText();
        // `under` is looked up in what the tree holds so far: objects from the template and
        // children built earlier in this loop. A child further down the list can't be found yet.
        SceneObject* holder = under.empty() ? &object : object.FindChild(under);
        if (!holder && !IsTemplateMissing(json)) m_Reader.Error("finds no '" + under + "' to stand under");
        // A child whose holder is missing is placed directly under the object. It needs an object
        // in any case, because ReadTree expects every child entry in m_Built.
        m_Built[&children[i]] = Build(children[i], scene, holder ? holder : &object);
    }
    return &object;
}

SceneObject& TreeBuilder::MakeObject(const Json& json, Scene& scene, SceneObject* parent) {
    const std::string name = json["name"].AsText();
    if (const std::string& source = json["template"].AsText(); !source.empty()) {
        const bool exists = !IsTemplateMissing(json);
        // The template's own tree is taken if it is still unused. Otherwise LoadTemplate provides
        // the original for a copy.
        SceneObject* made = exists ? TakeFreshTemplate(source) : nullptr;
        if (made)
            Move(*made, scene, parent);
        else if (const SceneObject* original = exists ? LoadTemplate(source) : nullptr)
            made = &SceneObject::CopyWithFields(*original, scene, parent);
        if (made) {
            // Without a name in the entry, the object keeps the one from the template.
            if (!name.empty()) made->name = name;
            return *made;
        }
        m_Reader.Error("finds no template '" + source + "'");
    }
    // Also reached after a missing template. The empty object stands in for it, so the entry's own
    // components and children are still built and checked.
    return SceneObject::MakeInactive(name, scene, parent);
}

void TreeBuilder::Move(SceneObject& tree, Scene& scene, SceneObject* parent) {
    // The order matters: Siblings() is asked once for the old list, before parent and scene
    // change, and once more for the new list afterwards.
    std::erase(tree.Siblings(), &tree);
    tree.m_Parent = parent;
    // A parent's scene takes precedence over the `scene` argument.
    tree.MoveToScene(parent ? *parent->m_Scene : scene);
    tree.Siblings().push_back(&tree);
    tree.transform.MarkChanged();
}

void TreeBuilder::Activate(SceneObject& original) {
    Move(original, Scene::Persistent(), nullptr);
    ComponentLifecycle::ApplyActiveState(original);
}

void TreeBuilder::AddComponents(const Json& json, SceneObject& object) {
    for (size_t i = 0; i < json.Items().size(); i++) {
        const std::string& name = json.Items()[i]["type"].AsText();
        if (const TypeInfo* type = FindComponentType(name)) {
            // `make` can't be null here, because RegisterComponentType turns away types without
            // it.
            object.AddInactive(*type->make(), *type);
            continue;
        }
        FieldReader::PathScope scope(m_Reader, "components");
        FieldReader::PathScope item(m_Reader, i);
        m_Reader.Error("knows no component '" + name + "'");
    }
}

void TreeBuilder::ReadTree(const Json& json, SceneObject& object) {
    ReadSettings(json, object, false);
    // If the object was made from a template, the template's components come first, then those of this file.
    const auto& components = json["components"].Items();
    size_t next = object.Components().size();
    // Unknown types are left out of the count, since AddComponents created nothing for them. With
    // 3 components from the template and 2 known and 1 unknown in this file, the object has 5, and
    // `next` starts at 5 - 2 = 3. This relies on no component being added or removed since Build.
    for (const Json& item : components) next -= FindComponentType(item["type"].AsText()) ? 1 : 0;
    for (size_t i = 0; i < components.size(); i++) {
        if (!FindComponentType(components[i]["type"].AsText())) continue;
        FieldReader::PathScope scope(m_Reader, "components");
        FieldReader::PathScope item(m_Reader, i);
        m_Reader.owner = &object;
        ReadComponent(components[i], *object.Components()[next++]);
    }
    const auto& children = json["children"].Items();
    for (size_t i = 0; i < children.size(); i++) {
        FieldReader::PathScope scope(m_Reader, "children");
        FieldReader::PathScope item(m_Reader, i);
        ReadTree(children[i], *m_Built.at(&children[i]));
    }
    // Changes come last, so they override values that the template or the children's entries have
    // set. They are skipped if the template is missing, as their targets would be missing too.
    if (!IsTemplateMissing(json)) ReadChanges(json["changes"], object);
}

// An entry of "changes" (`isChange`) can only have settings, not parts such as children.
void TreeBuilder::ReadSettings(const Json& json, SceneObject& object, bool isChange) {
    if (!json.IsObject()) return m_Reader.Error("wants an object");
    for (const auto& [key, value] : json.Members()) {
        FieldReader::PathScope scope(m_Reader, key);
        const bool isPart = !isChange && CheckPart(key, value, m_Reader);
        if (!isPart && !ReadSetting(key, value, object)) m_Reader.Error("no such setting");
    }
}

// Returns false if there is no setting with this name.
bool TreeBuilder::ReadSetting(const std::string& key, const Json& value, SceneObject& object) {
    // "active" only stores the flag here, and ApplyActiveState acts on it later. A scale may be a
    // single number: 2 becomes (2, 2, 2).
    if (key == "name")
        ReadValue(object.name, value, m_Reader);
    else if (key == "tag")
        ReadValue(object.tag, value, m_Reader);
    else if (key == "active")
        ReadValue(object.m_IsActive, value, m_Reader);
    else if (key == "layer")
        ReadLayer(value, object, m_Reader);
    else if (key == "position")
        object.transform.SetLocalPosition(Read<Vector3>(value, m_Reader));
    else if (key == "rotation")
        object.transform.SetLocalRotation(Read<Quaternion>(value, m_Reader));
    else if (key == "scale")
        object.transform.SetLocalScale(value.IsNumber() ? Vector3(1.0f, 1.0f, 1.0f) * value.AsFloat()
                                                        : Read(value, m_Reader, Vector3(1.0f, 1.0f, 1.0f)));
    else
        return false;
    return true;
}

void TreeBuilder::ReadComponent(const Json& json, Component& component) {
    // The fields' address functions need this converted pointer, not the address of the Component
    // base.
    void* self = component.Type().toOwner(component);
    for (const auto& [key, value] : json.Members()) {
        if (key == "enabled")
            ReadValue(component.m_IsEnabled, value, m_Reader);
        else
            ReadField(component.Type(), self, key, value, m_Reader);
    }
    // Runs after the file's own values are read and leaves those fields alone. Only components on
    // the root object of a panel get their references this way.
    if (m_Reader.isPanel && &component.Object() == m_Reader.root)
        FindFieldsByName(component.Type(), self, json, m_Reader);
}

void TreeBuilder::ReadChanges(const Json& json, SceneObject& object) {
    for (const auto& [key, value] : json.Members()) {
        FieldReader::PathScope scope(m_Reader, "changes");
        FieldReader::PathScope item(m_Reader, key);
        // "Title:Label" changes the component Label of the object Title, and ":Label" that of the
        // object itself. Without a colon, substr keeps the whole key as the path, and the value
        // holds settings of the object.
        const size_t colon = key.find(':');
        const std::string path = key.substr(0, colon);
        SceneObject* target = path.empty() ? &object : object.FindChild(path);
        if (!target) {
            m_Reader.Error("finds no such object below the template");
            continue;
        }
        m_Reader.owner = target;
        if (colon == std::string::npos) {
            ReadSettings(value, *target, true);
            continue;
        }
        Component* changed = nullptr;
        // The name has to be that of the component's exact type, not of a base class. If several
        // components share it, the last one is changed.
        for (Component* component : target->Components())
            if (component->Type().name == key.substr(colon + 1)) changed = component;
        if (changed)
            ReadComponent(value, *changed);
        else
            m_Reader.Error("the object has no such component");
    }
}

}  // namespace engine
