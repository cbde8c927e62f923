#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Random.h"

namespace engine {

class Worker;
struct SoundClip;
struct SoundGroup;

// Finds the sounds of content/sounds by their ids, and keeps the clips that were already rendered.
class SoundLibrary {
  public:
    using Clip = std::shared_ptr<const SoundClip>;

    SoundLibrary();

    // Such as "vehicles/engines"; all ids if empty.
    std::vector<std::string> Ids(std::string_view folder = {}) const;
    const SoundGroup* Find(std::string_view id);  // null for an unknown id, with one warning in the log

    // Returns another variation than the last time. A new one is rendered by `worker`, or inside this call if
    // that is null. While the worker is busy with it, the previous variation is returned instead. Only the
    // very first clip of a group can be returned before it is ready.
    Clip PickClip(const SoundGroup& group, Worker* worker);
    Clip SilentClip(const SoundGroup& group);  // as long as the real clips, but without samples

  private:
    // A sound file in content/sounds. `group` is null until the file was read, and if it has errors.
    struct Entry {
        std::string contentName{};
        bool wasRead = false;
        std::shared_ptr<const SoundGroup> group{};
    };
    struct Clips {
        std::vector<Clip> variations;
        size_t last = 0;
    };

    std::map<std::string, Entry, std::less<>> m_Entries;
    std::map<const SoundGroup*, Clips> m_Clips;
    Random m_Random;
};

}  // namespace engine
