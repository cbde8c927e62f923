#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"

// What was saved and isn't on the disk yet. What the game saves by itself, and nobody would miss before it is
// too late, stays here on a full disk, or in a folder that can't be written to, and is tried again with every
// later save and at the game's end. The player is told once when that begins, and once when all is saved.
class WaitingSaves {
  public:
    static engine::Saving Write(const std::string& path, engine::Bytes bytes);
    // Of something that the player has ordered himself. It is tried once, for he is told at once when it
    // fails.
    static engine::Saving WriteOrdered(const std::string& path, engine::Bytes bytes);
    static void TryAgain();
    static void Forget(const std::string& path);  // of a file, or of all in a folder

    // The files as they will be.
    static std::optional<engine::Bytes> ReadFile(const std::string& path);
    static std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension);

  private:
    using Bytes = std::shared_ptr<const engine::Bytes>;
    struct File {
        Bytes bytes;
        bool isOrdered = false;
        bool isUnderWay = false;
        bool hasFailed = false;
    };

    static engine::Saving Try(const std::string& path, File& file);
    static void OnTried(const std::string& path, const Bytes& bytes, bool isWritten);
    static void TellPlayer(int error);

    static inline std::map<std::string, File> m_Files;  // by their paths
    static inline bool m_IsPlayerTold = false;
};
