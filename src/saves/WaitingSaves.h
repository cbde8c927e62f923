#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Files.h"

// What the game saves by itself, and nobody would miss before it is too late. On a full disk, or in a folder
// that can't be written to, it waits here and is tried again with every later save and at the game's end. The
// player is told once when that begins, and once when all is saved.
class WaitingSaves {
  public:
    static bool Write(const std::string& path, engine::Bytes bytes);  // false while it waits
    static void TryAgain();
    static void Forget(const std::string& path);  // of a file, or of all in a folder

    // The files as they will be.
    static std::optional<engine::Bytes> ReadFile(const std::string& path);
    static std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension);

  private:
    static inline std::map<std::string, engine::Bytes> m_Files;  // by their paths
    static inline bool m_IsPlayerTold = false;
};
