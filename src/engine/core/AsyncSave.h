#pragma once

#include <cerrno>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Files.h"

namespace engine {

// A file that is being saved or deleted. One thread does this for all files, in the order in which the game
// asks for it, so that no frame has to wait for the disk. Until a file is written, the functions in Files.h
// that read and list files answer as if it already were.
class AsyncSave {
  public:
    // Runs on the writing thread. If it fails, so does the saving, for the same reason.
    using Precondition = std::function<FileResult()>;

    // With null instead of bytes, the file is deleted. If `precondition` fails, the file stays as it is.
    static AsyncSave Begin(const std::string& path, std::shared_ptr<const Bytes> bytes,
                           Precondition precondition = {});
    // For a result that is already known: by default, a failure without a better reason.
    AsyncSave(FileResult known = {EIO});

    // Calls `callback` with the result, between two frames. Who doesn't ask for the reason takes a bool.
    const AsyncSave& Then(std::function<void(FileResult result)> callback) const;
    FileResult Result() const;  // waits until it is known
    operator bool() const { return Result(); }
    AsyncSave After(const AsyncSave& earlier) const;  // succeeds only if `earlier` succeeds, too
    Precondition AsPrecondition()
        const;  // the first step for a later saving that must not happen if this one fails

    static void RunCallbacks();  // calls the callbacks from Then(), for all files that have been written
    static void WaitForAll();
    static void WaitFor(std::string_view path);  // waits for one file, or for all files in a folder
    // For tests, whose frames take less time than the disk: lets Begin() wait up to this many seconds.
    static void SetBlockingSeconds(double seconds);

    // What a file will hold once it is saved.
    struct Content {
        std::shared_ptr<const Bytes> bytes;  // null if the file is being deleted
        int64_t ticks = 0;                   // when it was saved, in UTC
    };
    static const Content* Find(std::string_view path);  // null if the file isn't being saved
    // The files below a folder that are being saved, the oldest first: their paths relative to the folder,
    // and whether they will exist.
    static std::vector<std::pair<std::string, bool>> FindBelow(std::string_view folder);

  private:
    struct State;
    explicit AsyncSave(std::shared_ptr<State> state) : m_State(std::move(state)) {}
    static std::deque<std::shared_ptr<State>>& Pending();
    static void FinishOldest();

    std::shared_ptr<State> m_State;
};

}  // namespace engine
