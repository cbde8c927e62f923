#include "engine/core/Saving.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <future>

#include "engine/core/DateText.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

double g_Patience = 0.0;

// Waits until the names of the files in a folder are on the disk. Some file systems can't do that.
void SyncFolder(const fs::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

// A file's date is the moment of the save, however long the disk took, so lists keep their order.
void SetDate(const std::string& path, int64_t ticks) {
    const int64_t since1970 = ticks - TicksAt1970;
    const timespec written = {since1970 / TicksPerSecond, since1970 % TicksPerSecond * 100};
    const timespec times[] = {{0, UTIME_OMIT}, written};
    utimensat(AT_FDCWD, path.c_str(), times, 0);
}

FileResult Store(const std::string& path, const Saving::Content& content) {
    const fs::path folder = fs::path(path).parent_path();
    fs::path known = folder;  // the lowest folder that exists already
    while (!known.empty() && !FolderExists(known)) known = known.parent_path();
    if (!content.bytes) {
        const FileResult deletion = DeleteFile(path);
        if (!deletion && deletion.error != ENOENT) return deletion;
    } else {
        if (const FileResult made = CreateFolder(folder); !made) return made;
        if (const FileResult written = WriteFile(path, *content.bytes); !written) return written;
        SetDate(path, content.ticks);
    }
    // A file's name is stored in its folder. Until the folder is on the disk, too, a crash of the system
    // could undo the save.
    SyncFolder(folder);
    for (fs::path made = folder; made != known; made = made.parent_path()) SyncFolder(made.parent_path());
    return {};
}

}  // namespace

// What is known about a file that is being saved.
struct Saving::State {
    std::string path;
    Content content;
    // Whether the functions in Files.h answer as if the file were saved. Nobody knows yet whether a deletion
    // with a first step will happen, so until then the file is still there.
    bool isVisible = false;
    std::shared_future<FileResult> outcome;
    double begun = 0.0;
    bool isTold = false;
    // The callbacks from Then(), and the saving from After().
    std::vector<std::function<void(FileResult)>> learners;
    std::shared_ptr<State> earlier;
};

// The files that the current thread is saving. Each thread has a list of its own. The writing thread gets
// only a path and bytes, and returns a FileResult, so nothing else needs a lock.
std::deque<std::shared_ptr<Saving::State>>& Saving::UnderWay() {
    thread_local std::deque<std::shared_ptr<State>> savings;  // the oldest first
    return savings;
}

Saving Saving::Begin(const std::string& path, std::shared_ptr<const Bytes> bytes, Step first) {
    static Worker writer;  // when the program ends, its destructor waits until everything is written
    const auto saving = std::make_shared<State>();
    saving->path = path;
    saving->content = {std::move(bytes), Time::UtcTicks()};
    saving->isVisible = saving->content.bytes || !first;
    saving->begun = Time::SinceStart();
    saving->outcome = writer.Run([path, content = saving->content, first = std::move(first)] {
        const FileResult begun = first ? first() : FileResult();
        return begun ? Store(path, content) : begun;
    });
    UnderWay().push_back(saving);
    // The patience counts from the oldest saving, so a disk that is stuck is waited for only once.
    const double patience = UnderWay().front()->begun + g_Patience - Time::SinceStart();
    if (patience > 0.0) saving->outcome.wait_for(std::chrono::duration<double>(patience));
    return Saving(saving);
}

Saving::Saving(FileResult known) : m_State(std::make_shared<State>()) {
    std::promise<FileResult> outcome;
    outcome.set_value(known);
    m_State->outcome = outcome.get_future();
    m_State->isTold = true;
}

const Saving& Saving::Then(std::function<void(FileResult result)> learn) const {
    if (m_State->isTold)
        learn(Result());
    else
        m_State->learners.push_back(std::move(learn));
    return *this;
}

FileResult Saving::Result() const {
    while (!m_State->isTold) TellFirst();
    const FileResult result = m_State->outcome.get();
    return result && m_State->earlier ? Saving(m_State->earlier).Result() : result;
}

Saving Saving::After(const Saving& earlier) const {
    m_State->earlier = earlier.m_State;
    return *this;
}

Saving::Step Saving::Outcome() const {
    return [outcome = m_State->outcome] { return outcome.get(); };
}

// Waits for the oldest saving, and tells its result to the callbacks.
void Saving::TellFirst() {
    const std::shared_ptr<State> first = std::move(UnderWay().front());
    UnderWay().pop_front();
    first->outcome.wait();
    first->isTold = true;
    for (const auto& learn : std::exchange(first->learners, {})) learn(Saving(first).Result());
}

void Saving::TellOutcomes() {
    const auto isKnown = [](const State& saving) {
        return saving.outcome.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    while (!UnderWay().empty() && isKnown(*UnderWay().front())) TellFirst();
}

void Saving::WaitForAll() {
    while (!UnderWay().empty()) TellFirst();
}

void Saving::WaitFor(std::string_view path) {
    for (const auto& saving : UnderWay()) {
        if (!saving->path.starts_with(path)) continue;
        saving->outcome.wait();
        saving->isVisible = false;  // the caller is about to change the file
    }
}

void Saving::SetPatience(double seconds) {
    g_Patience = seconds;
}

const Saving::Content* Saving::Find(std::string_view path) {
    const auto latest = std::find_if(UnderWay().rbegin(), UnderWay().rend(), [&](const auto& saving) {
        return saving->isVisible && saving->path == path;
    });
    return latest == UnderWay().rend() ? nullptr : &(*latest)->content;
}

std::vector<std::pair<std::string, bool>> Saving::FindBelow(std::string_view folder) {
    std::vector<std::pair<std::string, bool>> files;
    // The "x" only makes JoinPath add a slash to the folder, if there is none yet.
    const std::string start = JoinPath(folder, "x");
    const size_t length = start.size() - 1;
    for (const auto& saving : UnderWay())
        if (saving->isVisible && saving->path.compare(0, length, start, 0, length) == 0)
            files.emplace_back(saving->path.substr(length), saving->content.bytes != nullptr);
    return files;
}

}  // namespace engine
