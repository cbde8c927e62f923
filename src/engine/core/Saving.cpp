#include "engine/core/Saving.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <future>
#include <utility>
#include <vector>

#include "engine/core/Time.h"
#include "engine/core/Worker.h"

namespace engine {

// What is known about a file that is being saved.
struct Saving::State {
    std::string path;
    bool isDeletion = false;
    double begun = 0.0;
    std::future<int> outcome;  // invalid once the result is known
    int error = 0;
    // The callbacks from Then(), and the saving from After().
    std::vector<std::function<void(bool)>> learners;
    std::shared_ptr<State> earlier;
};

// The files that the current thread is saving. Each thread has a list of its own. The writing thread gets
// only a path and bytes, and returns an errno, so nothing else needs a lock.
std::deque<std::shared_ptr<Saving::State>>& Saving::UnderWay() {
    thread_local std::deque<std::shared_ptr<State>> savings;  // the oldest first
    return savings;
}

Saving Saving::Begin(const std::string& path, std::shared_ptr<const Bytes> bytes) {
    static Worker writer;  // when the program ends, its destructor waits until everything is written
    const bool isDeletion = !bytes;
    const auto write = std::make_shared<std::packaged_task<int()>>([path, bytes = std::move(bytes)] {
        const bool isDone = bytes ? CreateFolder(path.substr(0, path.rfind('/'))) && WriteFile(path, *bytes)
                                  : DeleteFile(path);
        return isDone ? 0 : errno;
    });
    UnderWay().push_back(std::make_shared<State>(
        State{path, isDeletion, Time::SinceStart(), write->get_future(), 0, {}, nullptr}));
    writer.Add([write] { (*write)(); });
    return Saving(UnderWay().back());
}

Saving::Saving(bool isWritten) : m_State(std::make_shared<State>()) {
    if (!isWritten) m_State->error = errno == 0 ? EIO : errno;
}

const Saving& Saving::Then(std::function<void(bool isWritten)> learn) const {
    if (m_State->outcome.valid())
        m_State->learners.push_back(std::move(learn));
    else
        learn(*this);
    return *this;
}

Saving::operator bool() const {
    while (m_State->outcome.valid()) TellFirst();
    if (m_State->earlier && m_State->error == 0) return Saving(m_State->earlier);
    errno = m_State->error;
    return m_State->error == 0;
}

Saving Saving::After(const Saving& earlier) const {
    m_State->earlier = earlier.m_State;
    return *this;
}

// Waits for the oldest saving, and tells its result to the callbacks.
void Saving::TellFirst() {
    const std::shared_ptr<State> first = std::move(UnderWay().front());
    UnderWay().pop_front();
    first->error = first->outcome.get();
    for (const auto& learn : std::exchange(first->learners, {})) learn(Saving(first));
}

void Saving::TellOutcomes(double patience) {
    const auto isKnown = [patience](const State& saving) {
        const std::chrono::duration<double> left(saving.begun + patience - Time::SinceStart());
        return saving.outcome.wait_for(left) == std::future_status::ready;
    };
    while (!UnderWay().empty() && isKnown(*UnderWay().front())) TellFirst();
}

void Saving::WaitForAll() {
    while (!UnderWay().empty()) TellFirst();
}

void Saving::WaitFor(std::string_view path) {
    for (const auto& saving : UnderWay())
        if (saving->path.starts_with(path)) saving->outcome.wait();
}

std::optional<bool> Saving::WillExist(std::string_view path) {
    const auto latest =
        std::ranges::find(UnderWay().rbegin(), UnderWay().rend(), path,
                          [](const auto& saving) -> std::string_view { return saving->path; });
    return latest == UnderWay().rend() ? std::nullopt : std::optional(!(*latest)->isDeletion);
}

}  // namespace engine
