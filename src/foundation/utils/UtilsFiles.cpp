/*
 * Wraps the engine's file calls so that failures end up in the log and in a plain return value.
 * Names from outside first become paths through SafeFileName or SafeJoinPath, and an empty path
 * carries a rejected name on to WriteBytes, which turns it into an error. Moves share one helper
 * that refuses to replace a file, and the handling of damaged files builds on its EEXIST.
 */
#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <sstream>
#include <system_error>

#include "engine/core/Log.h"
#include "foundation/FileErrors.h"
#include "foundation/utils/Utils.h"

// The functions of Utils.h for files and folders.

using engine::LogInfo;
using engine::LogWarning;

namespace {

// For paths that the system can't even look at, such as one that is too long.
void WarnIfInaccessible(const std::string& path, const std::string& purpose) {
    // The type is "none" only if the status can't be determined. A path that simply doesn't exist
    // has the type "not_found" and logs nothing.
    std::error_code error;
    if (std::filesystem::status(path, error).type() == std::filesystem::file_type::none)
        LogWarning("Exception " + error.message() + " trying to " + purpose);
}

// Fails with EEXIST if the target exists, unlike engine::MoveFileOver, which would replace it.
engine::FileResult Move(const std::string& from, const std::string& to) {
    std::error_code error;
    // symlink_status doesn't follow links, so a link whose target is gone also counts as existing
    // and isn't replaced.
    if (std::filesystem::exists(std::filesystem::symlink_status(to, error))) return {EEXIST};
    return engine::MoveFileOver(from, to);
}

}  // namespace

namespace Utils {

bool TryToCreateDirectory(const std::string& path) {
    const engine::FileResult result = engine::CreateFolder(path);
    if (!result)
        LogWarning("Exception " + result.ErrorMessage() + " trying to create directory: '" + path + "'");
    return result;
}

bool DirectoryExists(const std::string& path) {
    WarnIfInaccessible(path, "check if directory exists: '" + path + "'");
    return engine::FolderExists(path);
}
bool FileExists(const std::string& path) {
    WarnIfInaccessible(path, "check if file exists: '" + path + "'");
    return engine::FileExists(path);
}

bool TryWriteTestFile(const std::string& path) {
    const engine::FileResult result = engine::WriteTextFile(path, "test");
    if (!result)
        LogWarning("Exception " + result.ErrorMessage() + " trying to write empty file: '" + path + "'");
    return result;
}

engine::AsyncSave DeleteFile(const std::string& path, engine::AsyncSave::Precondition precondition) {
    // Deletion goes through AsyncSave with nullptr in place of content. The lambda holds its own
    // copy of the path, because the caller's string may be gone when the result arrives.
    return engine::AsyncSave::Begin(path, nullptr, std::move(precondition))
        .Then([path](engine::FileResult result) {
            if (!result) LogInfo("Exception trying to delete " + path + ": " + result.ErrorMessage());
        });
}

void RenameFile(const std::string& oldPath, const std::string& newPath) {
    if (!engine::FileExists(oldPath)) return;
    if (const engine::FileResult result = Move(oldPath, newPath); !result)
        LogInfo("Exception trying to rename " + oldPath + " to " + newPath + ": " + result.ErrorMessage());
}

void SafeCopyAndDelete(const std::string& source, const std::string& dest) {
    // An existing target ends this silently and leaves both files as they are, whereas RenameFile
    // logs the EEXIST that it gets from Move.
    if (!engine::FileExists(source) || engine::FileExists(dest)) return;
    if (const engine::FileResult result = Move(source, dest))
        LogInfo("SafeCopyAndDelete '" + source + "' to '" + dest + "'");
    else
        LogWarning("Exception " + result.ErrorMessage() + " trying to copy '" + source + "' to '" + dest +
                   "'");
}

engine::FileResult RenameDamagedFile(const std::string& path) {
    engine::FileResult result = Move(path, path + ".damaged");
    // Only a taken name leads to another try; any other error ends the loop and is returned. If
    // "a.damaged" and "a.damaged2" exist, the third try uses "a.damaged3".
    for (int number = 2; result.error == EEXIST; number++)
        result = Move(path, path + ".damaged" + std::to_string(number));
    return result;
}

engine::AsyncSave::Precondition RenameIfDamaged(const std::string& path, bool (*isValid)(const Bytes&)) {
    // Nothing is read yet: the returned function does the work when the save runs it, so it keeps
    // its own copy of the path.
    return [path, isValid] {
        Bytes old;
        const engine::FileResult result = engine::ReadFile(path, old);
        // A file that can be read is judged by isValid. If reading fails, only the error Damaged
        // counts, so a missing file or one that can't be opened isn't renamed.
        const bool isDamaged = result ? !isValid(old) : result == FileErrors::Damaged;
        return isDamaged ? RenameDamagedFile(path) : engine::FileResult();
    };
}

std::unique_ptr<std::istream> OpenStream(const std::string& path) {
    // A missing file gives null without a log line; a file that exists but can't be read is logged
    // below.
    if (!engine::FileExists(path)) return nullptr;
    Bytes text;
    const engine::FileResult result = engine::ReadFile(path, text);
    if (result) return std::make_unique<std::istringstream>(std::string(text.begin(), text.end()));
    LogInfo("Exception trying to open stream " + path + ": " + result.ErrorMessage());
    return nullptr;
}

int64_t GetLastModifiedDateTimeUtc(const std::string& path) {
    WarnIfInaccessible(path, "get last modified time for " + path);
    return engine::LastWriteTicks(path);
}

std::optional<std::string> SafeFileName(std::string_view text) {
    std::string name = RemoveInvalidCharsFromFilename(std::string(text));
    if (!engine::IsSafeFileName(name)) return std::nullopt;
    return name;
}

std::string SafeJoinPath(std::string_view folder, std::string_view filename) {
    return engine::IsSafeFileName(filename) ? engine::JoinPath(folder, filename) : std::string();
}

std::string SavePathForName(const std::string& folder, const std::string& name, std::string_view extension) {
    // Doesn't add the extension twice: with ".txt", both "a" and "a.txt" become "a.txt". With the
    // default empty extension the text stays as it is, because every text ends with an empty one.
    const auto withExtension = [&](const std::string& text) {
        return text.ends_with(extension) ? text : text + std::string(extension);
    };
    const std::optional<std::string> safe = SafeFileName(name);
    // An empty optional also differs from the name, so a name with nothing valid left still gets
    // the lookup. For a name that needed no cleaning the folder isn't listed.
    if (safe != name) {
        const std::vector<std::string> listed = engine::ListFiles(folder);
        // The uncleaned name is used only if it equals a listed entry, extension included.
        if (std::ranges::count(listed, withExtension(name)) > 0)
            return engine::JoinPath(folder, withExtension(name));
    }
    return safe ? engine::JoinPath(folder, withExtension(*safe)) : std::string();
}

bool WriteBytes(const std::string& path, std::span<const uint8_t> bytes) {
    // An empty path, which SafeJoinPath returns for a rejected name, becomes EINVAL here without a
    // call to the engine.
    const engine::FileResult result =
        path.empty() ? engine::FileResult{EINVAL} : engine::WriteFile(path, bytes.data(), bytes.size());
    if (!result) LogWarning("Exception in WriteBytesSimple: " + result.ErrorMessage());
    return result;
}

bool WriteBytes(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes) {
    return WriteBytes(SafeJoinPath(folder, filename), bytes);
}

bool WriteBytesWithBackup(std::string_view folder, std::string_view filename,
                          std::span<const uint8_t> bytes) {
    const std::string path = SafeJoinPath(folder, filename);
    if (engine::FileExists(path)) {
        // The copy has to come before the write, while the file still has its previous content. If
        // it fails, nothing is written, so the only good content isn't replaced without a backup.
        if (const engine::FileResult backup = engine::CopyFile(path, path + ".backup"); !backup) {
            LogWarning("Exception in WriteBytesWithBackup: " + backup.ErrorMessage());
            return false;
        }
    }
    return WriteBytes(path, bytes);
}

}  // namespace Utils
