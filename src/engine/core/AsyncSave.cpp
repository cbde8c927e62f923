#include "engine/core/AsyncSave.h"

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

double g_BlockingSeconds = 0.0;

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

FileResult WriteOrDelete(const std::string& path, const AsyncSave::Content& content) {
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
struct AsyncSave::State {
    std::string path;
    Content content;
    // Whether the functions in Files.h answer as if the file were saved. Nobody knows yet whether a deletion
    // with a first step will happen, so until then the file is still there.
    bool isVisible = false;
    std::shared_future<FileResult> result;
    double startTime = 0.0;
    bool isFinished = false;
    // The callbacks from Then(), and the saving from After().
    std::vector<std::function<void(FileResult)>> callbacks;
    std::shared_ptr<State> earlier;
};

// The files that the current thread is saving. Each thread has a list of its own. The writing thread gets
// only a path and bytes, and returns a FileResult, so nothing else needs a lock.
std::deque<std::shared_ptr<AsyncSave::State>>& AsyncSave::Pending() {
    thread_local std::deque<std::shared_ptr<State>> savings;  // the oldest first
    return savings;
}

AsyncSave AsyncSave::Begin(const std::string& path, std::shared_ptr<const Bytes> bytes,
                           Precondition precondition) {
    static Worker writer;  // when the program ends, its destructor waits until everything is written
    const auto saving = std::make_shared<State>();
    saving->path = path;
    saving->content = {std::move(bytes), Time::UtcTicks()};
    saving->isVisible = saving->content.bytes || !precondition;
    saving->startTime = Time::SinceStart();
    saving->result = writer.Run([path, content = saving->content, precondition = std::move(precondition)] {
        const FileResult begun = precondition ? precondition() : FileResult();
        return begun ? WriteOrDelete(path, content) : begun;
    });
    Pending().push_back(saving);
    // Counts from the oldest saving, so that a stuck disk is waited for only once.
    const double blockingSeconds = Pending().front()->startTime + g_BlockingSeconds - Time::SinceStart();
    if (blockingSeconds > 0.0) saving->result.wait_for(std::chrono::duration<double>(blockingSeconds));
    return AsyncSave(saving);
}

AsyncSave::AsyncSave(FileResult known) : m_State(std::make_shared<State>()) {
    std::promise<FileResult> result;
    result.set_value(known);
    m_State->result = result.get_future();
    m_State->isFinished = true;
}

const AsyncSave& AsyncSave::Then(std::function<void(FileResult result)> callback) const {
    if (m_State->isFinished)
        callback(Result());
    else
        m_State->callbacks.push_back(std::move(callback));
    return *this;
}

FileResult AsyncSave::Result() const {
    while (!m_State->isFinished) FinishOldest();
    const FileResult result = m_State->result.get();
    return result && m_State->earlier ? AsyncSave(m_State->earlier).Result() : result;
}

AsyncSave AsyncSave::After(const AsyncSave& earlier) const {
    m_State->earlier = earlier.m_State;
    return *this;
}

AsyncSave::Precondition AsyncSave::AsPrecondition() const {
    return [result = m_State->result] { return result.get(); };
}

void AsyncSave::FinishOldest() {
    const std::shared_ptr<State> first = std::move(Pending().front());
    Pending().pop_front();
    first->result.wait();
    first->isFinished = true;
    for (const auto& callback : std::exchange(first->callbacks, {})) callback(AsyncSave(first).Result());
}

void AsyncSave::RunCallbacks() {
    const auto isKnown = [](const State& saving) {
        return saving.result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    while (!Pending().empty() && isKnown(*Pending().front())) FinishOldest();
}

void AsyncSave::WaitForAll() {
    while (!Pending().empty()) FinishOldest();
}

void AsyncSave::WaitFor(std::string_view path) {
    for (const auto& saving : Pending()) {
        if (!saving->path.starts_with(path)) continue;
        saving->result.wait();
        saving->isVisible = false;  // the caller is about to change the file
    }
}

void AsyncSave::SetBlockingSeconds(double seconds) {
    g_BlockingSeconds = seconds;
}

const AsyncSave::Content* AsyncSave::Find(std::string_view path) {
    const auto latest = std::find_if(Pending().rbegin(), Pending().rend(), [&](const auto& saving) {
        return saving->isVisible && saving->path == path;
    });
    return latest == Pending().rend() ? nullptr : &(*latest)->content;
}

std::vector<std::pair<std::string, bool>> AsyncSave::FindBelow(std::string_view folder) {
    std::vector<std::pair<std::string, bool>> files;
    // The "x" only makes JoinPath add a slash to the folder, if there is none yet.
    const std::string start = JoinPath(folder, "x");
    const size_t length = start.size() - 1;
    for (const auto& saving : Pending())
        if (saving->isVisible && saving->path.compare(0, length, start, 0, length) == 0)
            files.emplace_back(saving->path.substr(length), saving->content.bytes != nullptr);
    return files;
}

}  // namespace engine
