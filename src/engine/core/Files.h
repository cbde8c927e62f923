#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files by path, in UTF-8. Nothing here throws: what fails says so by its result, and in errno why.
namespace engine {

using Bytes = std::vector<uint8_t>;

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
bool CreateFolder(const std::string& path);  // with its parents; true also when it was there
// False while another process has claimed it. The claim ends with this process, or with the next one.
[[nodiscard]] bool ClaimFolder(const std::string& path);

// What is larger than Limits::fileBytes counts as damaged (EILSEQ).
std::optional<Bytes> ReadFile(const std::string& path);
std::optional<std::string> ReadTextFile(const std::string& path);
// Writes beside the target, sees the bytes onto the device and renames over it: after a crash or with a
// full disk the old file is still whole. Only who runs the game can read it, and a file that he may not read
// is never replaced.
bool WriteFile(const std::string& path, const void* data, size_t size);
bool WriteFile(const std::string& path, const Bytes& bytes);
bool WriteTextFile(const std::string& path, std::string_view text);
bool ExportFile(const std::string& path, const Bytes& bytes);  // the same, for all to read

bool CopyFile(const std::string& from, const std::string& to);      // over a target, too
bool MoveFileOver(const std::string& from, const std::string& to);  // replaces a target
bool DeleteFile(const std::string& path);                           // regular files only
bool DeleteFolder(const std::string& path);                         // with all it holds

// Names without folders, sorted by their bytes. The extension is compared exactly, "" takes all.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view extension = {});
// Without waiting for those that are being saved (Saving.h).
std::vector<std::string> ListWrittenFiles(const std::string& folder, std::string_view extension);
// Paths below the folder with "/" between, sorted by their bytes.
std::vector<std::string> ListFilesRecursive(const std::string& folder, std::string_view extension = {});
std::vector<std::string> ListFolders(const std::string& folder);

// 100 ns ticks since the start of year 1, in UTC; 0 when there is no such file.
int64_t LastWriteTicks(const std::string& path);

std::string JoinPath(std::string_view folder, std::string_view name);
// Names that come from outside: refuses the empty one, ".", ".." and any with a separator or a zero
// character.
bool IsSafeFileName(std::string_view name);

// The read-only folder of data the game ships: `content`, beside the program.
std::string ShippedPath(std::string_view relative);
void SetShippedFolder(const std::string& folder);
// Where players' files live. Tests give each run a folder of its own, and an empty name asks the environment.
std::string PersistentPath(std::string_view relative);
void SetPersistentFolder(const std::string& folder);

}  // namespace engine
