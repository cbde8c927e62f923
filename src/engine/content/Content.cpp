/*
 * Loads content files by name and keeps what was made from them. Templates are object trees, which
 * callers copy with MakeFromTemplate() or take over whole through TakeFreshTemplate() or
 * ActivateTemplate(); assets are found by type and name together. Both live in the store that
 * TheStore() returns, one for the program and a separate one for a thread with a
 * ThreadLocalAssets. JSON is checked for repeated keys as it is parsed, and a FieldReader reports
 * mistakes with their place.
 */
#include "engine/content/Content.h"

#include <algorithm>
#include <map>
#include <set>
#include <typeindex>

#include "engine/content/Fields.h"
#include "engine/content/TreeBuilder.h"
#include "engine/content/UnusedAssets.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/math/Color.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/render/recipes/MeshRecipe.h"
#include "engine/render/recipes/PictureRecipe.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

using AssetKey = std::pair<std::type_index, std::string>;

struct Store {
    // A null entry belongs to a template that is being built or whose build gave nothing.
    std::map<std::string, Ref<SceneObject>, std::less<>> templates;
    std::set<std::string> taken;  // templates whose tree was given away by TakeFreshTemplate()
    std::map<AssetKey, std::shared_ptr<const void>> assets;
    // Goes by address, so an entry must go together with its asset; a later asset could get the
    // same address.
    std::map<const void*, std::string> assetNames;
    std::map<std::string, Json> nameTables;
};

thread_local Store* threadStore = nullptr;  // set while this thread has a ThreadLocalAssets

Store& TheStore() {
    static Store store;
    return threadStore ? *threadStore : store;
}

// Returns a content file that contains names and their values. Each file is read once.
const Json& NameTable(const char* contentName) {
    // A file that can't be read is kept as an empty table, so its error is logged only once.
    auto& tables = TheStore().nameTables;
    const auto known = tables.find(contentName);
    return known != tables.end() ? known->second
                                 : tables.emplace(contentName, LoadContentJson(contentName)).first->second;
}

void ReportDuplicateKeys(const Json& json, FieldReader& reader) {
    for (size_t i = 0; i < json.Items().size(); i++) {
        const Json& item = json.Items()[i];
        if (!item.IsArray() && !item.IsObject()) continue;
        FieldReader::PathScope scope(reader, i);
        ReportDuplicateKeys(item, reader);
    }
    for (const auto& [key, value] : json.Members()) {
        // Find() returns one value for a key, so a member at another address is a repetition. In
        // {"a": 1, "a": 2} one of the two is reported.
        const bool isDuplicate = json.Find(key) != &value;
        if (!isDuplicate && !value.IsArray() && !value.IsObject()) continue;
        FieldReader::PathScope scope(reader, key);
        if (isDuplicate) reader.Error("stands twice");
        ReportDuplicateKeys(value, reader);
    }
}

}  // namespace

Json LoadContentJson(std::string_view contentName) {
    const std::string file = std::string(contentName) + ".json";
    const auto text = ReadTextFile(ContentPath(file));
    if (!text) {
        LogError(file + ": no such file");
        return {};
    }
    FieldReader reader(file);
    return ParseContentJson(*text, reader);
}

Json ParseContentJson(std::string_view text, FieldReader& reader) {
    std::string error;
    Json json = Json::Parse(text, error);
    if (!error.empty()) reader.Error(error);
    ReportDuplicateKeys(json, reader);
    return json;
}

SceneObject* LoadTemplate(std::string_view contentName) {
    Store& store = TheStore();
    const auto known = store.templates.find(contentName);
    // This may be null: a failed build isn't tried again.
    if (known != store.templates.end()) return known->second;
    // The entry is null while the template is being built, so that a file that contains itself doesn't lead
    // to endless recursion.
    const std::string name(contentName);
    store.templates[name] = nullptr;
    SceneObject* built = TreeBuilder::BuildTemplate(name);
    store.templates[name] = built;
    return built;
}

// Builds a template and gives the tree itself away, which saves a copy. Works once for each name,
// and only if the template isn't in the store yet; otherwise it returns null and the caller has to
// use the ordinary way.
SceneObject* TakeFreshTemplate(const std::string& contentName) {
    Store& store = TheStore();
    if (store.templates.contains(contentName) || !store.taken.insert(contentName).second) return nullptr;
    store.templates[contentName] = nullptr;  // for the same reason as in LoadTemplate()
    int errorCount = 0;
    SceneObject* built = TreeBuilder::BuildTemplate(contentName, &errorCount);
    if (built && errorCount == 0) {
        // The tree now belongs to the caller, so a later LoadTemplate() must build its own.
        store.templates.erase(contentName);
        return built;
    }
    store.templates[contentName] = built;  // kept, because building it again would report its errors again
    return nullptr;
}

void ActivateTemplate(SceneObject& original) {
    // The entry goes first, so that nobody gets the activated tree as a template; the next load
    // builds a new one.
    std::erase_if(TheStore().templates, [&](const auto& entry) { return entry.second == &original; });
    TreeBuilder::Activate(original);
}

bool TemplateExists(const std::string& contentName) {
    const Store& store = TheStore();
    const auto known = store.templates.find(contentName);
    // A null entry doesn't count as existing, but its file still may.
    return (known != store.templates.end() && known->second) || store.taken.contains(contentName) ||
           FileExists(ContentPath(contentName + ".json"));
}

void ClearTemplates() {
    // The names in taken remain, so TakeFreshTemplate() still refuses them afterwards.
    TheStore().templates.clear();
}

SceneObject* MakeFromTemplate(std::string_view contentName, SceneObject* parent) {
    const SceneObject* original = LoadTemplate(contentName);
    return original ? &SceneObject::Copy(*original, parent) : nullptr;
}

std::shared_ptr<const void> FindAsset(const std::type_info& type, std::string_view contentName) {
    // The type is part of the key, so one name can stand for assets of several types.
    const auto known = TheStore().assets.find(AssetKey(type, contentName));
    return known == TheStore().assets.end() ? nullptr : known->second;
}

void CacheAsset(const std::type_info& type, std::string_view contentName, std::shared_ptr<const void> asset) {
    // Must come before the next line, which moves the pointer away.
    TheStore().assetNames[asset.get()] = contentName;
    TheStore().assets[AssetKey(type, contentName)] = std::move(asset);
}

// Frees at most one asset and returns whether it did. Freeing one may release the last outside
// reference to another, so callers who want them all repeat this until it returns false.
bool FreeUnusedAsset() {
    Store& store = TheStore();
    const auto isUnused = [](const auto& entry) {
        const auto& [type, name] = entry.first;
        // A count of 1 means that only the store still holds the asset. Types not listed here stay
        // loaded.
        return entry.second.use_count() == 1 && (type == typeid(Mesh) || type == typeid(MeshRecipe) ||
                                                 type == typeid(Texture) || type == typeid(PictureRecipe));
    };
    const auto unused = std::ranges::find_if(store.assets, isUnused);
    if (unused == store.assets.end()) return false;
    store.assetNames.erase(unused->second.get());
    store.assets.erase(unused);
    return true;
}

// Gives the thread an empty store of its own. A thread may have only one of these at a time, and
// must destroy it itself, because the pointer is kept per thread.
ThreadLocalAssets::ThreadLocalAssets() {
    threadStore = new Store;
}

ThreadLocalAssets::~ThreadLocalAssets() {
    // The pointer is null before the deletion begins, so code that runs during it gets the shared
    // store and not the dying one.
    delete std::exchange(threadStore, nullptr);
}

std::string AssetName(const void* asset) {
    const auto known = TheStore().assetNames.find(asset);
    return known == TheStore().assetNames.end() ? "" : known->second;
}

bool ReadAssetFields(const TypeInfo& type, void* asset, std::string_view contentName, FieldReader* outer) {
    // Checked ahead of loading, so that the error names the place that refers to the asset, if
    // outer is given.
    if (!FileExists(ContentPath(std::string(contentName) + ".json"))) {
        ReportMissingAsset(contentName, outer);
        return false;
    }
    const Json json = LoadContentJson(contentName);
    if (!json.IsObject()) return false;
    FieldReader reader(std::string(contentName) + ".json");
    ReadFields(type, asset, json, reader);
    // Mistakes in single fields are left to the reader and don't make the result false.
    return true;
}

void ReportMissingAsset(std::string_view contentName, FieldReader* outer) {
    const std::string message = "finds no content '" + std::string(contentName) + "'";
    if (outer)
        outer->Error(message);
    else
        LogError(message);
}

int LayerNumber(std::string_view name, int otherwise) {
    const Json& number = NameTable("layers")[name];
    // A name that is missing or has no number gives the caller's default.
    return number.IsNumber() ? static_cast<int>(number.AsInteger()) : otherwise;
}

bool FindStyleColor(std::string_view name, Color& color) {
    // A leading # marks a written-out color, which is never sought among the style's names.
    return !name.starts_with('#') && Color::TryParse(NameTable("style")["colors"][name].AsText(), color);
}

float StyleNumber(std::string_view name, float otherwise) {
    const Json& number = NameTable("style")["numbers"][name];
    return number.IsNumber() ? number.AsFloat() : otherwise;
}

Json RecordToJson(const TypeInfo& type, const void* record) {
    FieldWriter writer;
    return WriteFields(type, record, writer);
}

std::vector<std::string> RecordFromJson(const TypeInfo& type, void* record, const Json& json) {
    FieldReader reader = FieldReader::ForSavedFile();
    ReadFields(type, record, json, reader);
    // An empty list means that no mistakes were noted.
    return std::move(reader.mistakes);
}

}  // namespace engine
