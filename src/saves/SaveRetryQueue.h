#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/AsyncSave.h"
#include "engine/core/Files.h"

// Files that the game saves by itself. If the disk is full or the folder can't be written to, they stay here,
// and are tried again with every later save and when the game ends. The player is told once that something
// couldn't be saved, and once when everything is saved.
class SaveRetryQueue {
  public:
    static engine::AsyncSave Write(const std::string& path, engine::Bytes bytes,
                                   const engine::AsyncSave::Precondition& precondition = {});
    // For what the player saves himself: if it fails, he is told at once, and can try again.
    static engine::AsyncSave WriteWithoutRetry(const std::string& path, engine::Bytes bytes,
                                               const engine::AsyncSave::Precondition& precondition = {});
    static engine::AsyncSave Delete(const std::string& path,
                                    engine::AsyncSave::Precondition precondition = {});
    static void RetryAll();
    static void CancelSavesInFolder(const std::string& folder);

    // These treat waiting files as if they were on the disk already, and had just been written.
    static engine::FileResult ReadFile(const std::string& path, engine::Bytes& content);
    static int64_t LastWriteTicks(const std::string& path);
    static std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension);

  private:
    struct File {
        std::string path;
        std::shared_ptr<const engine::Bytes> bytes;
        engine::AsyncSave::Precondition precondition;  // see AsyncSave::Begin
    };

    static const File* FindWaiting(const std::string& path);
    static engine::AsyncSave Try(const File& file);
    static void OnFinished(const File& file, engine::FileResult result);
    static void Remove(const std::string& path);
    static void Remove(const std::shared_ptr<const engine::Bytes>& bytes);

    static inline std::vector<File> m_Files;  // those that aren't written yet, in the order of their saves
    static inline bool m_WasFailureShown = false;
};
