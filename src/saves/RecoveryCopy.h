#pragma once

#include <string>

#include "engine/core/AsyncSave.h"
#include "engine/core/Files.h"
#include "foundation/ScopedState.h"

// A copy of work that isn't saved yet, in case the game ends without warning: of the level in the mode
// SANDBOX, and of the bridge in the others. It stays on this device until the work is saved or given up.
class RecoveryCopy {
  public:
    static constexpr const char* BRIDGE_EXTENSION = ".building";

    // Asked in every frame: true every few seconds, or as soon after that as there is a good moment.
    static bool IsDue(bool isGoodMoment);

    // The copy of a bridge lies beside the slots of its level.
    static void WriteBridge();  // does nothing if the bridge is as it was written or autosaved last
    // Builds the copy that a game has left in a level, and tells the player. Returns false if there is none,
    // or if the autosaved bridge is newer.
    static bool RecoverBridge(const std::string& directory);
    // For when the bridge has been autosaved (`precondition`), or the player has deleted it.
    static void DeleteBridge(engine::AsyncSave::Precondition precondition = {});

    // The copy of a level lies among the player's levels, for example as "Canyon (unsaved)". One that a game
    // has left there is deleted once the player has opened it and saved it under another name.
    // WriteLevel does nothing without unsaved changes, or if there are none since the last copy.
    static void WriteLevel();
    static void DeleteLevel();
    static bool IsOfOpenLevel(const std::string& displayName);
    static bool IsCopy(const std::string& displayName) { return OriginalName(displayName) != displayName; }
    static std::string OriginalName(const std::string& displayName);  // "Canyon"; reads the file
    // The name of the latest copy that a game has left; empty if there is none, if it is open, or if its
    // level was saved later.
    static std::string FindLevel();
    static void ShowRecoveredLevelMessage();  // tells the player of that copy, once per start of the game

  private:
    static inline LevelScoped<float> m_SecondsSinceDue{0.0f};
    static inline LevelScoped<engine::Bytes> m_LastWritten{};  // the work as it was written or autosaved last
    static inline LevelScoped<std::string> m_LevelPath{};  // of the open level's copy; empty if it has none
};
