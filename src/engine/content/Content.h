#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/content/FieldReader.h"

// The files of content/. Object trees (templates, panels, scenes) look like this:
//
//   { "name": "Car", "layer": "Vehicle", "active": true, "position": [0, 1, 0], "rotation": 15, "scale": 2,
//     "components": [{ "type": "Rigidbody", "m_Mass": 3 }],
//     "children": [{ "name": "Wheel" },
//                  { "template": "templates/lamp", "name": "Left",
//                    "changes": { "Bulb:Light": { "m_Color": "accent" } } }] }
//
// All of it may be left out. "changes" names a component by the path of its object below the template's root,
// a colon and its type (":Image" stands on the root itself); without a colon it changes the object's own
// settings. A child with "under": "Body/Roof" goes below that part of its parent's template.
namespace engine {

struct Color;
struct TypeInfo;

// The tree of a file, asleep: its components can be read and listed, their life calls never run. Loaded once;
// none, with an error in the log, when the file is missing.
SceneObject* LoadTemplate(std::string_view contentName);  // "templates/car", "panels/pop_up_message"
// A running copy of it, or none.
SceneObject* MakeFromTemplate(std::string_view contentName, SceneObject* parent = nullptr);

void ForgetTemplates();

// A null value and an error in the log when the file is missing or unreadable.
Json LoadContentJson(std::string_view contentName);
// The same for a text. A key that stands twice in one object is an error, too.
Json ParseContentJson(std::string_view text, FieldReader& reader);

// Data that many share, compared by identity: one object for each file, for as long as the game runs.
std::shared_ptr<const void> FindAsset(const std::type_info& type, std::string_view contentName);
void KeepAsset(const std::type_info& type, std::string_view contentName, std::shared_ptr<const void> asset);
std::string AssetName(const void* asset);  // "" for one that came from no file
// Reads an asset's fields from content/<name>.json.
bool ReadAssetFields(const TypeInfo& type, void* asset, std::string_view contentName, FieldReader* outer);
void MissingAsset(std::string_view contentName, FieldReader* outer);

// A type that is not made of fields (pictures, sounds, meshes) has a static T::Load(name) instead.
template <class T>
std::shared_ptr<const T> LoadAsset(std::string_view contentName, FieldReader* outer = nullptr) {
    if (auto known = FindAsset(typeid(T), contentName)) return std::static_pointer_cast<const T>(known);
    std::shared_ptr<const T> asset;
    if constexpr (requires { T::Load(contentName); }) {
        asset = T::Load(contentName);
        if (!asset) MissingAsset(contentName, outer);
    } else {
        auto made = std::make_shared<T>();
        if (ReadAssetFields(T::StaticType(), made.get(), contentName, outer)) asset = made;
    }
    if (asset) KeepAsset(typeid(T), contentName, asset);
    return asset;
}

// For a job on another thread. While this object lives, its thread has assets of its own, apart from the
// game's.
class AssetsOfJob {
  public:
    AssetsOfJob();
    ~AssetsOfJob();
    AssetsOfJob(const AssetsOfJob&) = delete;
    AssetsOfJob& operator=(const AssetsOfJob&) = delete;
};

// Names for numbers and colors, from content/layers.json and content/style.json.
int LayerNumber(std::string_view name, int otherwise = -1);
bool FindStyleColor(std::string_view name, Color& color);
float StyleNumber(std::string_view name, float otherwise);

// The object-graph form of saved files: any record with fields.
Json RecordToJson(const TypeInfo& type, const void* record);
// Missing keys keep the record's values, and so do values that don't fit: each of these gives a line that
// says where and why. Unknown keys are skipped.
std::vector<std::string> RecordFromJson(const TypeInfo& type, void* record, const Json& json);

}  // namespace engine
