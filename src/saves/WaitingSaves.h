#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"

// Files that the game has saved but that aren't on the disk yet. If the disk is full or the folder can't be
// written to, files that the game saves by itself stay here, and are tried again with every later save and
// when the game ends. The player is told once that something couldn't be saved, and once when everything is
// saved.
class WaitingSaves {
  public:
    static engine::Saving Write(const std::string& path, engine::Bytes bytes);
    // For a save that the player asked for. It is tried only once, because the caller reports a failure at
    // once.
    static engine::Saving WriteOrdered(const std::string& path, engine::Bytes bytes);
    static void TryAgain();
    static void Forget(const std::string& path);  // path of a file, or of a folder for all files in it

    // ReadFile and ListFiles treat waiting files as if they were on the disk already.
    static std::optional<engine::Bytes> ReadFile(const std::string& path);
    static std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension);

  private:
    using Bytes = std::shared_ptr<const engine::Bytes>;
    struct File {
        Bytes bytes;
        bool isOrdered = false;  // saved by WriteOrdered
        bool isUnderWay = false;
        bool hasFailed = false;
    };

    static engine::Saving Try(const std::string& path, File& file);
    static void OnTried(const std::string& path, const Bytes& bytes, bool isWritten);
    static void TellPlayer(int error);

    static inline std::map<std::string, File> m_Files;  // by path
    static inline bool m_IsPlayerTold = false;
};
