#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/FileResult.h"

// Functions for files and folders, with paths in UTF-8. They never throw. Their results tell whether
// something has failed, and why. Those that change something wait for the disk, so the game itself saves and
// deletes through AsyncSave.h. What it is still saving can already be read and listed here.
namespace engine {

using Bytes = std::vector<uint8_t>;

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
// Also creates the folders above. Succeeds if the folder already exists.
FileResult CreateFolder(const std::string& path);
// Locks a folder for this process. Returns false if another process has locked it. The lock ends with the
// process, or when another folder is locked.
[[nodiscard]] bool LockFolder(const std::string& path);

// A file that is larger than Limits::fileBytes counts as damaged (EILSEQ).
std::optional<Bytes> ReadFile(const std::string& path);
std::optional<std::string> ReadTextFile(const std::string& path);
// For those who ask why a file can't be read. After a failure, `content` is empty.
FileResult ReadFile(const std::string& path, Bytes& content);
// Writes a temporary file in the same folder, waits until its bytes are on the disk, and gives it the name of
// the target. So after a crash or on a full disk, the old file is still complete. Only the current user can
// read the new file. A file that this user can't read is never replaced.
FileResult WriteFile(const std::string& path, const void* data, size_t size);
FileResult WriteFile(const std::string& path, const Bytes& bytes);
FileResult WriteTextFile(const std::string& path, std::string_view text);
// The same, but all users can read the file.
FileResult ExportFile(const std::string& path, const Bytes& bytes);

// Both replace an existing target.
FileResult CopyFile(const std::string& from, const std::string& to);
FileResult MoveFileOver(const std::string& from, const std::string& to);
FileResult DeleteFile(const std::string& path);  // only for regular files
bool DeleteFolder(const std::string& path);      // with everything in it

// Returns names without folders, sorted by their bytes. With an extension, only files with exactly this
// extension are listed.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension = {});
// Returns paths relative to the folder, sorted by their bytes.
std::vector<std::string> ListFilesRecursive(const std::string& folder, std::string_view extension = {});
std::vector<std::string> ListFolders(const std::string& folder);

// Returns 100 ns ticks since the start of year 1, in UTC, or 0 if there is no such file.
int64_t LastWriteTicks(const std::string& path);

std::string JoinPath(std::string_view folder, std::string_view name);
// For names from outside. Returns false for an empty name, ".", "..", and names that contain a slash, a
// backslash or a zero byte.
bool IsSafeFileName(std::string_view name);

// The read-only folder of data that the game ships: `content`, beside the program.
std::string ContentPath(std::string_view relative);
void SetContentFolder(const std::string& folder);
// The folder with the player's files. Each test uses a folder of its own. An empty name resets it to the one
// from the environment.
std::string PersistentPath(std::string_view relative);
void SetPersistentFolder(const std::string& folder);
std::string CacheFolder();  // for files that can be made again at any time; may not exist yet

}  // namespace engine
