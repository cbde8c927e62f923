#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <sstream>
#include <system_error>

#include "engine/core/Log.h"
#include "foundation/FileTrouble.h"
#include "foundation/utils/Utils.h"

// The functions of Utils.h for files and folders.

using engine::LogInfo;
using engine::LogWarning;

namespace {

std::string LastError() {
    return std::system_category().message(errno);
}

// For paths that the system can't even look at, such as one that is too long.
void WarnIfOutOfReach(const std::string& path, const char* what) {
    std::error_code error;
    if (std::filesystem::status(path, error).type() == std::filesystem::file_type::none)
        LogWarning("Exception " + error.message() + " trying to check if " + what + " exists: '" + path +
                   "'");
}

// Fails with EEXIST if the target exists, unlike engine::MoveFileOver, which would replace it.
bool Move(const std::string& from, const std::string& to) {
    std::error_code error;
    if (std::filesystem::exists(std::filesystem::symlink_status(to, error))) {
        errno = EEXIST;
        return false;
    }
    return engine::MoveFileOver(from, to);
}

}  // namespace

namespace Utils {

bool TryToCreateDirectory(const std::string& path) {
    if (engine::CreateFolder(path)) return true;
    LogWarning("Exception " + LastError() + " trying to create directory: '" + path + "'");
    return false;
}

bool DirectoryExists(const std::string& path) {
    WarnIfOutOfReach(path, "directory");
    return engine::FolderExists(path);
}
bool FileExists(const std::string& path) {
    WarnIfOutOfReach(path, "file");
    return engine::FileExists(path);
}

bool TryWriteTestFile(const std::string& path) {
    if (engine::WriteTextFile(path, "test")) return true;
    LogWarning("Exception " + LastError() + " trying to write empty file: '" + path + "'");
    return false;
}

engine::Saving DeleteFile(const std::string& path, engine::Saving::Step first) {
    return engine::Saving::Begin(path, nullptr, std::move(first)).Then([path](bool isDeleted) {
        if (!isDeleted) LogInfo("Exception trying to delete " + path + ": " + LastError());
    });
}

void RenameFile(const std::string& oldPath, const std::string& newPath) {
    if (!engine::FileExists(oldPath) || Move(oldPath, newPath)) return;
    LogInfo("Exception trying to rename " + oldPath + " to " + newPath + ": " + LastError());
}

void SafeCopyAndDelete(const std::string& source, const std::string& dest) {
    if (!engine::FileExists(source) || engine::FileExists(dest)) return;
    if (Move(source, dest))
        LogInfo("SafeCopyAndDelete '" + source + "' to '" + dest + "'");
    else
        LogWarning("Exception " + LastError() + " trying to copy '" + source + "' to '" + dest + "'");
}

int SetDamagedFileAside(const std::string& path) {
    std::string beside = path + ".damaged";
    for (int number = 2; !Move(path, beside); number++) {
        if (errno != EEXIST) return errno;
        beside = path + ".damaged" + std::to_string(number);
    }
    return 0;
}

engine::Saving::Step KeepDamagedFile(const std::string& path, bool (*isWhole)(const Bytes&)) {
    return [path, isWhole] {
        const std::optional<Bytes> old = engine::ReadFile(path);
        const bool isDamaged = old ? !isWhole(*old) : errno == FileTrouble::Damaged;
        return isDamaged ? SetDamagedFileAside(path) : 0;
    };
}

std::unique_ptr<std::istream> OpenStream(const std::string& path) {
    if (!engine::FileExists(path)) return nullptr;
    if (auto text = engine::ReadTextFile(path)) return std::make_unique<std::istringstream>(std::move(*text));
    LogInfo("Exception trying to open stream " + path + ": " + LastError());
    return nullptr;
}

int64_t GetLastModifiedDateTimeUtc(const std::string& path) {
    const int64_t ticks = engine::LastWriteTicks(path);
    if (ticks == 0 && errno != ENOENT && errno != ENOTDIR)
        LogWarning("Exception " + LastError() + " trying to get last modified time for " + path);
    return ticks;
}

std::optional<std::string> SafeFileName(std::string_view text) {
    std::string name = RemoveInvalidCharsFromFilename(std::string(text));
    if (!engine::IsSafeFileName(name)) return std::nullopt;
    return name;
}

std::string PathInFolder(std::string_view folder, std::string_view filename) {
    return engine::IsSafeFileName(filename) ? engine::JoinPath(folder, filename) : std::string();
}

std::string PathOfSaved(const std::string& folder, const std::string& name, std::string_view extension) {
    const auto withExtension = [&](const std::string& text) {
        return text.ends_with(extension) ? text : text + std::string(extension);
    };
    const std::optional<std::string> safe = SafeFileName(name);
    if (safe != name) {
        const std::vector<std::string> listed = engine::ListFiles(folder);
        if (std::ranges::count(listed, withExtension(name)) > 0)
            return engine::JoinPath(folder, withExtension(name));
    }
    return safe ? engine::JoinPath(folder, withExtension(*safe)) : std::string();
}

bool WriteBytes(const std::string& path, std::span<const uint8_t> bytes) {
    if (path.empty()) errno = EINVAL;
    if (!path.empty() && engine::WriteFile(path, bytes.data(), bytes.size())) return true;
    LogWarning("Exception in WriteBytesSimple: " + LastError());
    return false;
}

bool WriteBytes(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes) {
    return WriteBytes(PathInFolder(folder, filename), bytes);
}

bool WriteBytesWithBackup(std::string_view folder, std::string_view filename,
                          std::span<const uint8_t> bytes) {
    const std::string path = PathInFolder(folder, filename);
    if (!engine::FileExists(path) || engine::CopyFile(path, path + ".backup")) return WriteBytes(path, bytes);
    LogWarning("Exception in WriteBytesWithBackup: " + LastError());
    return false;
}

}  // namespace Utils
