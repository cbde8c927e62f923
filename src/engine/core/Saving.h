#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/Files.h"

namespace engine {

// A file on its way to the disk. A thread of its own writes what the game saves, in order, so that no frame
// waits for the disk. Whatever else Files.h does with such a file comes after that, and waits for it.
class Saving {
  public:
    static Saving Begin(const std::string& path, std::shared_ptr<const Bytes> bytes);
    Saving(bool isWritten = false);  // one that is known at once; errno says why it failed

    // Learns the outcome, between two frames. Whoever asks for it before has to wait. In both, errno says why
    // it failed.
    const Saving& Then(std::function<void(bool isWritten)> learn) const;
    operator bool() const;
    Saving After(const Saving& earlier) const;  // succeeds only with that

    // For the frame loop. A file that takes longer than `patience`, in seconds, is left to a later call.
    static void TellOutcomes(double patience = 0.0);
    static void WaitForAll();
    static void WaitFor(std::string_view path);  // a file, or all in a folder

  private:
    struct State;
    explicit Saving(std::shared_ptr<State> state) : m_State(std::move(state)) {}
    static std::deque<std::shared_ptr<State>>& UnderWay();
    static void TellFirst();

    std::shared_ptr<State> m_State;
};

}  // namespace engine
