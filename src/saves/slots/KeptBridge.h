#pragma once

#include <string>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"
#include "foundation/Lives.h"

// A copy of the bridge that the player is building, for the case that the game ends without warning. It stays
// on this device, beside the level's slots. Once the bridge is in the autosave slot, the copy goes.
class KeptBridge {
  public:
    static constexpr const char* EXTENSION = ".building";

    static void Write();  // does nothing if the bridge hasn't changed since it was written or autosaved
    // Builds the copy that a game has left in a level, and tells the player. Returns false if there is none,
    // or if the autosaved bridge is newer.
    static bool Reopen(const std::string& directory);
    // For when the bridge has been autosaved (`first`), or the player has deleted it.
    static void Drop(const std::string& directory, engine::Saving::Step first = {});

  private:
    static inline OfLevel<engine::Bytes> m_Safe{};  // the bridge as it was written or autosaved last
};
