/*
 * Indexes the sound files by id at construction, but reads each one only when Find is first asked
 * for it. PickClip makes a group's clips on demand and keeps them under the group's address. A
 * recipe may be rendered on a worker's thread, and the clip's isReady then tells whether its
 * samples can be used.
 */
#include "engine/sound/SoundLibrary.h"

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Worker.h"
#include "engine/sound/SoundGroup.h"

namespace engine {
namespace {

// Makes a clip from the group's sound file or recipe. With a worker, a recipe is rendered on its thread, and
// the clip isn't ready yet.
std::shared_ptr<SoundClip> MakeClip(const SoundGroup& group, size_t variation, Worker* worker) {
    // A file that fails to load leaves an empty clip, which PickClip keeps, so loading isn't tried
    // again.
    std::shared_ptr<SoundClip> clip = group.files.empty() ? nullptr : LoadSoundFile(group.files[variation]);
    if (!clip) clip = std::make_shared<SoundClip>();
    clip->isLoop = group.loopSeconds > 0.0f;
    if (!group.files.empty()) return clip;

    // Must come before the job is queued, otherwise a quick worker could set it to true first and
    // the clip would never become ready.
    clip->isReady = false;
    // The job holds its own copy of the recipe and shares the clip, so it doesn't need the group
    // later.
    const auto render = [clip, recipe = static_cast<const SoundRecipe&>(group), variation] {
        clip->samples = recipe.Render(static_cast<uint32_t>(variation));
        clip->isReady = true;
    };
    if (worker)
        worker->Add(render);
    else
        render();
    return clip;
}

}  // namespace

SoundLibrary::SoundLibrary() {
    constexpr std::string_view Extension = ".json";
    for (const std::string& file : ListFilesRecursive(ContentPath("sounds"), Extension)) {
        const std::string name = "sounds/" + file.substr(0, file.size() - Extension.size());
        // Folders aren't part of the id: "sounds/ui/ui_pop" is stored as "ui_pop". If two files
        // share an id, the first one listed stays.
        const auto [entry, isNew] = m_Entries.try_emplace(name.substr(name.rfind('/') + 1), Entry{name});
        if (!isNew) LogError(name + ": there is already " + entry->second.contentName);
    }
}

std::vector<std::string> SoundLibrary::Ids(std::string_view folder) const {
    // The slash at the end keeps "vehicles" from matching a folder such as "vehicles_old".
    const std::string start = folder.empty() ? "sounds/" : "sounds/" + std::string(folder) + "/";
    std::vector<std::string> ids;
    for (const auto& [id, entry] : m_Entries)
        if (entry.contentName.starts_with(start)) ids.push_back(id);
    return ids;
}

const SoundGroup* SoundLibrary::Find(std::string_view id) {
    if (id.empty() || id == "[None]") return nullptr;
    const auto known = m_Entries.find(id);
    if (known == m_Entries.end()) {
        LogWarning("There is no sound '" + std::string(id) + "'");
        // Remembers the unknown id without a group, so later calls return null without another
        // warning.
        m_Entries.emplace(id, Entry{.wasRead = true});
        return nullptr;
    }
    Entry& entry = known->second;
    if (!std::exchange(entry.wasRead, true)) entry.group = LoadAsset<SoundGroup>(entry.contentName);
    return entry.group.get();
}

SoundLibrary::Clip SoundLibrary::PickClip(const SoundGroup& group, Worker* worker) {
    Clips& clips = m_Clips[&group];
    const size_t count = group.VariationCount();
    const bool isFirst = clips.variations.empty();
    clips.variations.resize(count);
    // Skips the last variation: with 4 variations and `last` at 2, the random numbers 0, 1 and 2
    // lead to 3, 0 and 1.
    const size_t next = isFirst || count == 1 ? 0 : (clips.last + 1 + m_Random.Below(count - 1)) % count;
    Clip& clip = clips.variations[next];
    if (!clip) clip = MakeClip(group, next, worker);
    // While the new clip isn't ready, `last` stays, and the previous clip is returned.
    if (clip->isReady) clips.last = next;
    return clips.variations[clips.last];
}

SoundLibrary::Clip SoundLibrary::SilentClip(const SoundGroup& group) {
    auto clip = std::make_shared<SoundClip>();
    clip->isLoop = group.loopSeconds > 0.0f;
    // A recipe's length is known without rendering, but files must be loaded to measure them.
    clip->silentFrames = group.files.empty() ? group.Length() : PickClip(group, nullptr)->FrameCount();
    return clip;
}

}  // namespace engine
