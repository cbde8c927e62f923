#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/Files.h"

namespace engine {

// A file that is being saved. One thread writes the files that the game saves, one after the other, so that
// no frame has to wait for the disk. All functions in Files.h that use such a file wait until it is written.
class Saving {
  public:
    // With null instead of bytes, the file is deleted.
    static Saving Begin(const std::string& path, std::shared_ptr<const Bytes> bytes);
    // For a result that is already known; after a failure, errno must say why.
    Saving(bool isWritten = false);

    // Then() calls `learn` with the result, between two frames. Converting a Saving to bool waits for the
    // result. In both cases, errno says why the file couldn't be saved.
    const Saving& Then(std::function<void(bool isWritten)> learn) const;
    operator bool() const;
    Saving After(const Saving& earlier) const;  // succeeds only if `earlier` succeeds, too

    // Called by the frame loop: calls the callbacks from Then() for all files that have been written. It
    // waits for a file until `patience` seconds after its saving began.
    static void TellOutcomes(double patience = 0.0);
    static void WaitForAll();
    static void WaitFor(std::string_view path);  // waits for one file, or for all files in a folder

    // Returns whether the file will exist once it is saved or deleted, or nullopt if neither is under way.
    static std::optional<bool> WillExist(std::string_view path);

  private:
    struct State;
    explicit Saving(std::shared_ptr<State> state) : m_State(std::move(state)) {}
    static std::deque<std::shared_ptr<State>>& UnderWay();
    static void TellFirst();

    std::shared_ptr<State> m_State;
};

}  // namespace engine
