#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/AsyncSave.h"
#include "engine/core/Files.h"

// Helpers for ids, hashes, files and texts that the whole game shares.
namespace Utils {

using Bytes = engine::Bytes;

// Up to 22 letters and digits from 128 random bits: identifies an object across saves, undo and the network.
std::string GenerateUniqueId();

// MD5 digests have 32 lower-case hexadecimal digits. Comparing them ignores case, because other programs may
// send capitals.
std::string MD5HashFor(std::span<const uint8_t> data);
std::string MD5HashFor(std::string_view text);  // each character outside ASCII counts as "?"
bool MD5HashesMatch(std::string_view a, std::string_view b);
bool VerifyMD5Hash(std::span<const uint8_t> data, std::string_view hash);

// The packed form is one gzip stream. Unpacking throws std::runtime_error on invalid data, and on output of
// more than `maxBytes` (64 MiB by default).
Bytes ZipPayload(std::span<const uint8_t> payload);
Bytes UnZipPayload(std::span<const uint8_t> compressed);
Bytes UnZipPayload(std::span<const uint8_t> compressed, size_t maxBytes);

// The file functions never throw. On failure they write a line to the log and return false, null or 0.
bool TryToCreateDirectory(const std::string& path);
bool DirectoryExists(const std::string& path);
bool FileExists(const std::string& path);
// Finds out whether a folder can be written to, by writing a small file, which stays.
bool TryWriteTestFile(const std::string& path);
// Succeeds also if there was no such file. If `precondition` fails, the file stays.
engine::AsyncSave DeleteFile(const std::string& path, engine::AsyncSave::Precondition precondition = {});
// RenameFile and SafeCopyAndDelete both move a file. They never replace an existing one, and a missing source
// counts as success.
void RenameFile(const std::string& oldPath, const std::string& newPath);
void SafeCopyAndDelete(const std::string& source, const std::string& dest);
// Renames a damaged file before another one takes its place, because parts of it may still be of use. The new
// name is "<name>.damaged", or "<name>.damaged2" and so on if that is taken.
engine::FileResult RenameDamagedFile(const std::string& path);
// The first step for saving over a file: looks at the old file, and renames it if it is damaged. `isValid`
// runs on the writing thread.
engine::AsyncSave::Precondition RenameIfDamaged(const std::string& path, bool (*isValid)(const Bytes&));
std::unique_ptr<std::istream> OpenStream(const std::string& path);
// Returns 100 ns ticks since the start of year 1, in UTC, or 0 if there is no such file.
int64_t GetLastModifiedDateTimeUtc(const std::string& path);

// The path of a file whose name comes from outside, such as from the web. Returns an empty path if the name
// could lead out of the folder; the file functions refuse an empty path.
std::string SafeJoinPath(std::string_view folder, std::string_view filename);
// The path for something that the player saves or has saved under `name`. Characters that are invalid in file
// names are removed, unless the folder already lists a file with exactly this name. Returns an empty path if
// no valid name is left.
std::string SavePathForName(const std::string& folder, const std::string& name,
                            std::string_view extension = {});
// Replaces the file only once the new content is complete. Returns false if nothing was saved.
bool WriteBytes(const std::string& path, std::span<const uint8_t> bytes);
bool WriteBytes(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes);
// Also keeps the previous content, in a file with ".backup" added to the name.
bool WriteBytesWithBackup(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes);

std::string ReplaceAll(std::string text, std::string_view part, std::string_view replacement);
std::string Trim(std::string_view text);  // removes white space of any script from both ends
std::string GetFirstWord(std::string_view text);
std::string StripFirstWord(std::string_view text);  // returns the whole text if it has no blank
// Resolves backslash escapes such as \n and \u00e9 in texts from the web. Throws std::invalid_argument on an
// unknown escape.
std::string DecodeFromUtf8(std::string_view text);
std::string CleanInput(std::string_view text);  // keeps only letters, digits, combining marks, "_" and "-"
std::string GenerateRandomString(int length);
// Puts "_" before every capital letter, so that ids that differ only in case get different file names, also
// on file systems that ignore case.
std::string GenerateCaseInsenstiveString(std::string_view input);
// May leave ".", ".." or nothing. For names from outside, use SafeFileName.
std::string RemoveInvalidCharsFromFilename(std::string filename);
std::string RemoveInvalidCharsFromPath(std::string directory);
// Turns a text from outside into the name of a file or folder, by removing invalid characters and separators.
// A valid name is returned unchanged. Returns nothing if ".", ".." or an empty name is left.
std::optional<std::string> SafeFileName(std::string_view text);

}  // namespace Utils
