#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/content/FieldReader.h"

// Reads the files of content/. A file with a tree of objects (a template, panel or scene) looks like this:
//
//   { "name": "Car", "layer": "Vehicle", "active": true, "position": [0, 1, 0], "rotation": 15, "scale": 2,
//     "components": [{ "type": "Rigidbody", "m_Mass": 3 }],
//     "children": [{ "name": "Wheel" },
//                  { "template": "templates/lamp", "name": "Left",
//                    "changes": { "Bulb:Light": { "m_Color": "accent" } } }] }
//
// Every key may be left out. A key in "changes" names a component of the template: the path of its object
// below the template's root, a colon and the component's type (":Image" is on the root itself). Without a
// colon, it changes the settings of the object. A child with "under": "Body/Roof" is put below that object of
// the template.
namespace engine {

struct Color;
struct TypeInfo;

// Returns the tree of a content file, such as "templates/car" or "panels/pop_up_message". The tree is never
// active, but its components can be read and listed. The file is read only once. Returns null and logs an
// error if it is missing.
SceneObject* LoadTemplate(std::string_view contentName);
// Returns an active copy of the template, or null if the template is missing.
SceneObject* MakeFromTemplate(std::string_view contentName, SceneObject* parent = nullptr);

void ClearTemplates();

// Returns a null value and logs an error if the file is missing or isn't valid JSON.
Json LoadContentJson(std::string_view contentName);
// The same for a text. It is also an error if an object has the same key twice.
Json ParseContentJson(std::string_view text, FieldReader& reader);

// Assets are data that many objects share, such as meshes and textures. There is only one object for each
// file, so they can be compared by address. UnusedAssets.h frees those that nobody uses any more.
std::shared_ptr<const void> FindAsset(const std::type_info& type, std::string_view contentName);
void CacheAsset(const std::type_info& type, std::string_view contentName, std::shared_ptr<const void> asset);
std::string AssetName(const void* asset);  // "" if it doesn't come from a file
// Reads an asset's fields from content/<name>.json.
bool ReadAssetFields(const TypeInfo& type, void* asset, std::string_view contentName, FieldReader* outer);
void ReportMissingAsset(std::string_view contentName, FieldReader* outer);

// Returns the asset from content/<name>, or null and an error if there is none. Types that don't consist of
// fields, such as textures and meshes, have a static function T::Load(name).
template <class T>
std::shared_ptr<const T> LoadAsset(std::string_view contentName, FieldReader* outer = nullptr) {
    if (auto known = FindAsset(typeid(T), contentName)) return std::static_pointer_cast<const T>(known);
    std::shared_ptr<const T> asset;
    if constexpr (requires { T::Load(contentName); }) {
        asset = T::Load(contentName);
        if (!asset) ReportMissingAsset(contentName, outer);
    } else {
        auto made = std::make_shared<T>();
        if (ReadAssetFields(T::StaticType(), made.get(), contentName, outer)) asset = made;
    }
    if (asset) CacheAsset(typeid(T), contentName, asset);
    return asset;
}

// Lets a worker thread call LoadAsset. While this object exists, its thread has a store of assets of its own,
// so that it shares nothing with the main thread.
class ThreadLocalAssets {
  public:
    ThreadLocalAssets();
    ~ThreadLocalAssets();
    ThreadLocalAssets(const ThreadLocalAssets&) = delete;
    ThreadLocalAssets& operator=(const ThreadLocalAssets&) = delete;
};

// Names for numbers and colors, from content/layers.json and content/style.json.
int LayerNumber(std::string_view name, int otherwise = -1);
bool FindStyleColor(std::string_view name, Color& color);
float StyleNumber(std::string_view name, float otherwise);

// Converts between JSON and any record with fields, for saved files.
Json RecordToJson(const TypeInfo& type, const void* record);
// Fields keep their values if their keys are missing or have unsuitable values. For each unsuitable value,
// the result has a line that says where it is and what is wrong. Unknown keys are ignored.
std::vector<std::string> RecordFromJson(const TypeInfo& type, void* record, const Json& json);

}  // namespace engine
