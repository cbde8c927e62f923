/*
 * Reads, writes, lists and deletes files, and finds the folders for the game's content, the
 * player's data and the cache. Functions that read or list also ask AsyncSave, so a file that is
 * still being saved or deleted already appears in its future state. Those that replace, move or
 * delete a given path first wait for its pending savings. The writing thread of AsyncSave calls
 * some of these functions, too. Its own list of savings is empty, so there they see only the disk
 * and don't wait for themselves. Reading from the disk ends in ReadAll, and writing in
 * WriteAtomically.
 */
#include "engine/core/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <system_error>

#include "engine/core/AsyncSave.h"
#include "engine/core/DateText.h"
#include "engine/core/Limits.h"
#include "engine/core/SecretFile.h"
#include "engine/core/UnfinishedFiles.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

std::string& ContentFolder() {
    // Worked out at the first call only. The callers get a reference, through which
    // SetContentFolder replaces it.
    static std::string folder = [] {
        std::error_code error;
        return (fs::read_symlink("/proc/self/exe", error).parent_path() / "content").string();
    }();
    return folder;
}

// A path from the environment counts only if it is absolute.
std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/";
}

// `variable` may name the folder. Otherwise it is `fallback`, below the player's home.
std::string UserFolder(const char* variable, const char* fallback) {
    const char* folder = std::getenv(variable);
    return JoinPath(folder && *folder == '/' ? folder : JoinPath(HomeFolder(), fallback), "zorvane2");
}

std::string DataFolder() {
    return UserFolder("XDG_DATA_HOME", ".local/share");
}

std::string& PersistentFolder() {
    static std::string folder = DataFolder();
    return folder;
}

// The end of a file's name while the file is being written. Files that a crash has left incomplete keep it.
// Such files are never listed.
constexpr std::string_view Unfinished = ".unfinished";

// `extension` includes its dot and is compared with the part from the last dot on: "a.tar.gz"
// matches ".gz", but not ".tar.gz".
bool HasExtension(const std::string& name, std::string_view extension) {
    if (extension.empty()) return true;
    const size_t dot = name.rfind('.');
    return dot != std::string::npos && std::string_view(name).substr(dot) == extension;
}

template <class Content>
FileResult ReadAll(int file, Content& content) {
    struct stat info {};
    if (fstat(file, &info) != 0) return {errno};
    // Opening a folder for reading succeeds as well, so the type must be checked here.
    if (!S_ISREG(info.st_mode)) return {EINVAL};
    // The size is only a hint: some files report 0, and others grow while they are read.
    for (size_t end = 0; std::max(static_cast<size_t>(info.st_size), end) <= Limits::fileBytes;) {
        // The spare 4096 bytes keep the buffer from being full, since a read into no space would
        // return 0 and look like the end. For a file of 10000 bytes, the buffer has 14096: the
        // first read can return all 10000, the second returns 0, and the content is cut to 10000.
        content.resize(std::max(static_cast<size_t>(info.st_size), end) + 4096);
        const ssize_t count = read(file, content.data() + end, content.size() - end);
        if (count < 0) return {errno};
        end += static_cast<size_t>(count);
        if (count > 0) continue;
        content.resize(end);
        return {};
    }
    return {EILSEQ};  // larger than any file of the game, so it counts as damaged
}

template <class Content>
FileResult ReadWholeFile(const std::string& path, Content& content) {
    content.clear();
    // The latest pending saving counts, not the disk, which may still hold the old bytes. A
    // pending deletion reads like a missing file.
    if (const AsyncSave::Content* saved = AsyncSave::Find(path)) {
        if (!saved->bytes) return {ENOENT};
        content.assign(saved->bytes->begin(), saved->bytes->end());
        return {};
    }
    // Without O_NONBLOCK, opening a pipe would wait until someone writes to it.
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0) return {errno};
    const FileResult result = ReadAll(file, content);
    close(file);
    // A read that fails halfway has already filled a part of the buffer.
    if (!result) content.clear();
    return result;
}

template <class Content>
std::optional<Content> ReadIfPossible(const std::string& path) {
    std::optional<Content> content(std::in_place);
    if (!ReadWholeFile(path, *content)) content.reset();
    return content;
}

bool IsReadable(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file >= 0) close(file);
    // A missing file counts as readable, so that new files can be written. Only a refusal of
    // access counts as unreadable.
    return file >= 0 || errno != EACCES;
}

FileResult WriteAll(int file, const char* data, size_t size) {
    // One call may write fewer bytes than asked, so the loop goes on with the rest. A result of 0
    // ends it as a full disk, because otherwise it might never end.
    while (size > 0) {
        const ssize_t count = write(file, data, size);
        if (count <= 0) return {count < 0 ? errno : ENOSPC};
        data += count;
        size -= static_cast<size_t>(count);
    }
    return {fsync(file) == 0 ? 0 : errno};
}

FileResult WriteAtomically(const std::string& path, const void* data, size_t size, mode_t rights) {
    // An older saving of the same file must reach the disk first, or it would later overwrite this
    // one.
    AsyncSave::WaitFor(path);
    // A file that can't be read is never replaced, because the player couldn't know what is lost.
    if (!IsReadable(path)) return {EACCES};
    // The temporary name doesn't contain the name of the target, so it is never too long.
    std::string temporary = path.substr(0, path.rfind('/') + 1).append(".XXXXXX").append(Unfinished);
    // Replaces the six X with characters that make the name unique, and creates the file. For
    // "/a/b.sav" the name is "/a/.", six characters and ".unfinished".
    const int file = mkstemps(temporary.data(), Unfinished.size());
    if (file < 0) return {errno};
    fchmod(file, rights);
    FileResult result = WriteAll(file, static_cast<const char*>(data), size);
    if (close(file) != 0 && result) result = {errno};
    // Renaming replaces the target in one step, but only within one file system, which is why the
    // temporary file is in the same folder. WriteAll has already synced the bytes, so the new name
    // can't point to incomplete content after a crash.
    if (result && std::rename(temporary.c_str(), path.c_str()) != 0) result = {errno};
    if (!result) unlink(temporary.c_str());
    return result;
}

template <class Visit>
void ForEachEntry(const std::string& folder, Visit visit) {
    // A folder that is missing or can't be read just has no entries; the caller isn't told.
    std::error_code error;
    for (fs::directory_iterator it(folder, error), end; !error && it != end; it.increment(error)) visit(*it);
}

}  // namespace

bool FileExists(const std::string& path) {
    if (const AsyncSave::Content* saved = AsyncSave::Find(path)) return saved->bytes != nullptr;
    struct stat info {};
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode);
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    const auto willExist = [](const auto& file) { return file.second; };
    // Saving a file creates its folder, so a folder counts as soon as a file below it is waiting
    // to be written.
    return fs::is_directory(path, error) || std::ranges::any_of(AsyncSave::FindBelow(path), willExist);
}

FileResult CreateFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    std::error_code ignored;
    // What counts is whether the folder is there in the end, whoever made it. The second error
    // code keeps this check from overwriting the reason in the first.
    if (fs::is_directory(path, ignored)) return {};
    return {error ? error.value() : ENOTDIR};
}

bool LockFolder(const std::string& path) {
    static int lockedFolder = -1;
    // Closing ends the previous lock. It must come first, because even this process couldn't lock
    // the same folder again through a second descriptor. The new descriptor stays open, as the
    // lock lasts only as long as it does.
    if (lockedFolder >= 0) close(lockedFolder);
    lockedFolder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Some network drives don't support locks. Then the folder counts as locked.
    return lockedFolder < 0 || flock(lockedFolder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

std::optional<Bytes> ReadFile(const std::string& path) {
    return ReadIfPossible<Bytes>(path);
}
std::optional<std::string> ReadTextFile(const std::string& path) {
    return ReadIfPossible<std::string>(path);
}
FileResult ReadFile(const std::string& path, Bytes& content) {
    return ReadWholeFile(path, content);
}

FileResult WriteFile(const std::string& path, const void* data, size_t size) {
    return WriteAtomically(path, data, size, 0600);
}

FileResult ExportFile(const std::string& path, const Bytes& bytes) {
    return WriteAtomically(path, bytes.data(), bytes.size(), 0644);
}

std::optional<std::string> ReadSecretFile(const std::string& path) {
    constexpr size_t MaxLength = 8192;  // servers don't accept longer ones
    constexpr std::string_view Blank = " \t\r\n";
    std::string text = ReadTextFile(path).value_or("");
    // If the text is all blank, nothing is found, and npos + 1 is 0, so everything is erased. A
    // line break at the end is removed here, but one in the middle makes the text fail the check
    // below.
    text.erase(text.find_last_not_of(Blank) + 1);
    text.erase(0, text.find_first_not_of(Blank));
    const bool isPlain = std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; });
    if (text.empty() || text.size() > MaxLength || !isPlain) return std::nullopt;
    return text;
}

FileResult WriteFile(const std::string& path, const Bytes& bytes) {
    return WriteFile(path, bytes.data(), bytes.size());
}
FileResult WriteTextFile(const std::string& path, std::string_view text) {
    return WriteFile(path, text.data(), text.size());
}

FileResult CopyFile(const std::string& from, const std::string& to) {
    Bytes bytes;
    const FileResult result = ReadFile(from, bytes);
    return result ? WriteFile(to, bytes) : result;
}

FileResult MoveFileOver(const std::string& from, const std::string& to) {
    // Renaming works on the disk, so both files must have their final state there.
    AsyncSave::WaitFor(from);
    AsyncSave::WaitFor(to);
    std::error_code error;
    fs::rename(from, to, error);
    if (error != std::errc::cross_device_link) return {error.value()};
    // A file can't be renamed into another file system, so it is copied. The source is deleted
    // only after the copy is complete on the disk; a failure before that leaves it in place.
    const FileResult result = CopyFile(from, to);
    return result ? DeleteFile(from) : result;
}

FileResult DeleteFile(const std::string& path) {
    AsyncSave::WaitFor(path);
    std::error_code error;
    if (fs::is_regular_file(fs::symlink_status(path, error)))
        fs::remove(path, error);
    else if (!error)
        return {EINVAL};
    // A missing file gives ENOENT, which WriteOrDelete in AsyncSave.cpp accepts as a successful
    // deletion. Symbolic links aren't followed and give EINVAL.
    return {error.value()};
}

bool DeleteFolder(const std::string& path) {
    // Otherwise a saving that is still waiting could create the folder again after its deletion.
    AsyncSave::WaitFor(path);
    std::error_code error;
    // On failure, remove_all returns the largest number, which is also above 0, so the error must
    // be checked as well.
    return FolderExists(path) && fs::remove_all(path, error) > 0 && !error;
}

void DeleteUnfinishedFiles(const std::string& folder) {
    // A younger file may belong to another process that is still writing it.
    const auto longAgo = fs::file_time_type::clock::now() - std::chrono::minutes(10);
    std::error_code error;
    constexpr auto Options = fs::directory_options::skip_permission_denied;
    for (fs::recursive_directory_iterator it(folder, Options, error), end; !error && it != end;
         it.increment(error)) {
        std::error_code gone;  // set if another process has removed the file in the meantime
        if (it->path().native().ends_with(Unfinished) && it->last_write_time(gone) < longAgo)
            fs::remove(it->path(), gone);
    }
}

std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension) {
    std::set<std::string> names;
    ForEachEntry(folder, [&](const fs::directory_entry& entry) {
        std::error_code error;
        const std::string name = entry.path().filename().string();
        if (entry.is_regular_file(error) && !name.ends_with(Unfinished)) names.insert(name);
    });
    // The savings come oldest first, so the last one decides: a file that is saved and then
    // deleted isn't listed. Paths with a slash belong to inner folders and aren't added.
    for (const auto& [name, willExist] : AsyncSave::FindBelow(folder)) {
        if (!willExist) names.erase(name);
        if (willExist && name.find('/') == std::string::npos) names.insert(name);
    }
    std::erase_if(names, [&](const std::string& name) { return !HasExtension(name, extension); });
    return {names.begin(), names.end()};
}

std::vector<std::string> ListFilesRecursive(const std::string& folder, std::string_view extension) {
    std::vector<std::string> paths = ListFiles(folder, extension);
    for (const std::string& inner : ListFolders(folder)) {
        for (const std::string& path : ListFilesRecursive(JoinPath(folder, inner), extension))
            paths.push_back(JoinPath(inner, path));
    }
    // The files of this folder come before those of inner folders, so "b" precedes "a/x" until
    // this sort.
    std::ranges::sort(paths);
    return paths;
}

std::vector<std::string> ListFolders(const std::string& folder) {
    std::set<std::string> names;
    ForEachEntry(folder, [&](const fs::directory_entry& entry) {
        std::error_code error;
        // Links to folders are left out, so ListFilesRecursive can't run in a circle.
        if (entry.is_directory(error) && !entry.is_symlink(error))
            names.insert(entry.path().filename().string());
    });
    // Only the first part of a path counts: "a/b/c.sav" adds "a". Pending deletions are ignored,
    // because deleting a file doesn't remove its folder.
    for (const auto& [path, willExist] : AsyncSave::FindBelow(folder))
        if (const size_t slash = path.find('/'); willExist && slash != std::string::npos)
            names.insert(path.substr(0, slash));
    return {names.begin(), names.end()};
}

int64_t LastWriteTicks(const std::string& path) {
    // SetDate in AsyncSave.cpp gives the written file these same ticks, so the answer stays the
    // same once it is on the disk.
    if (const AsyncSave::Content* saved = AsyncSave::Find(path)) return saved->bytes ? saved->ticks : 0;
    struct stat info {};
    if (stat(path.c_str(), &info) != 0) return 0;
    return TicksAt1970 + info.st_mtim.tv_sec * TicksPerSecond + info.st_mtim.tv_nsec / 100;
}

std::string JoinPath(std::string_view folder, std::string_view name) {
    std::string path(folder);
    // Adds a slash only between two parts that need one: "a" and "b" give "a/b", as do "a/" and
    // "b", while an empty folder or name leaves the other part unchanged.
    if (!path.empty() && !path.ends_with('/') && !name.empty()) path += '/';
    return path.append(name);
}

bool IsSafeFileName(std::string_view name) {
    // The length is given because the zero byte would otherwise end the text.
    constexpr std::string_view Refused("/\\\0", 3);
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(Refused) == std::string_view::npos;
}

std::string ContentPath(std::string_view relative) {
    return JoinPath(ContentFolder(), relative);
}
void SetContentFolder(const std::string& folder) {
    ContentFolder() = folder;
}
std::string PersistentPath(std::string_view relative) {
    return JoinPath(PersistentFolder(), relative);
}
void SetPersistentFolder(const std::string& folder) {
    // Resetting reads the environment again instead of restoring the folder from the start.
    PersistentFolder() = folder.empty() ? DataFolder() : folder;
}

std::string CacheFolder() {
    return UserFolder("XDG_CACHE_HOME", ".cache");
}

}  // namespace engine
