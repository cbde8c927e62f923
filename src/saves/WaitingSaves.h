#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Saving.h"

// Files that the game saves by itself. If the disk is full or the folder can't be written to, they stay here,
// and are tried again with every later save and when the game ends. The player is told once that something
// couldn't be saved, and once when everything is saved.
class WaitingSaves {
  public:
    static engine::Saving Write(const std::string& path, engine::Bytes bytes,
                                const engine::Saving::Step& first = {});
    // For what the player saves himself: if it fails, he is told at once, and can try again.
    static engine::Saving WriteOnce(const std::string& path, engine::Bytes bytes,
                                    const engine::Saving::Step& first = {});
    static engine::Saving Delete(const std::string& path, engine::Saving::Step first = {});
    static void TryAgain();
    static void ForgetFolder(const std::string& folder);  // the files waiting for this folder aren't written

    // These treat waiting files as if they were on the disk already, and had just been written.
    static engine::FileResult ReadFile(const std::string& path, engine::Bytes& content);
    static int64_t LastWriteTicks(const std::string& path);
    static std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension);

  private:
    struct File {
        std::string path;
        std::shared_ptr<const engine::Bytes> bytes;
        engine::Saving::Step first;  // see Saving::Begin
    };

    static const File* FindWaiting(const std::string& path);
    static engine::Saving Try(const File& file);
    static void OnTried(const File& file, engine::FileResult result);
    static void Forget(const std::string& path);
    static void Forget(const std::shared_ptr<const engine::Bytes>& bytes);

    static inline std::vector<File> m_Files;  // those that aren't written yet, in the order of their saves
    static inline bool m_IsPlayerTold = false;
};
