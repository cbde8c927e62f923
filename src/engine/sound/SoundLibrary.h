#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Dice.h"

namespace engine {

class Worker;
struct SoundClip;
struct SoundGroup;

// The sounds of content/sounds by their ids, with the clips that were made of them so far.
class SoundLibrary {
  public:
    using Clip = std::shared_ptr<const SoundClip>;

    SoundLibrary();

    std::vector<std::string> Ids(std::string_view folder = {}) const;  // "vehicles/engines"; without, all
    const SoundGroup* Find(std::string_view id);                       // warns once of an id that has none

    // Another variation than last time. A new one is made inside the call, or by the worker: until that is
    // done, an older one stands in for it, and only the very first is given out before it is ready.
    Clip PickClip(const SoundGroup& group, Worker* worker);
    Clip SilentClip(const SoundGroup& group);  // as long as the others, and it costs nothing

  private:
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
    Dice m_Dice;
};

}  // namespace engine
