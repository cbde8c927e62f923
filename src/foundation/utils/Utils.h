#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Files.h"

// Helpers that the whole game shares.
namespace Utils {

using Bytes = engine::Bytes;

// Up to 22 letters and digits from 128 random bits: identifies an object across saves, undo and the network.
std::string GenerateUniqueId();

// Digests are 32 lower-case hexadecimal digits; a peer's may be upper-case.
std::string MD5HashFor(std::span<const uint8_t> data);
std::string MD5HashFor(std::string_view text);  // characters outside ASCII count as "?"
bool MD5HashesMatch(std::string_view a, std::string_view b);
bool VerifyMD5Hash(std::span<const uint8_t> data, std::string_view hash);

// One gzip stream. Unpacking throws std::runtime_error on bad data and on more than 64 MiB of output.
Bytes ZipPayload(std::span<const uint8_t> payload);
Bytes UnZipPayload(std::span<const uint8_t> compressed);
Bytes UnZipPayload(std::span<const uint8_t> compressed, size_t mostBytes);

// File operations never throw: a failure is a line in the log and a neutral result.
bool TryToCreateDirectory(const std::string& path);
bool DirectoryExists(const std::string& path);
bool FileExists(const std::string& path);
bool TryWriteTestFile(const std::string& path);
bool DeleteFile(const std::string& path);  // true also when there was none
// Both move a file and never replace another; a missing source is no failure.
void RenameFile(const std::string& oldPath, const std::string& newPath);
void SafeCopyAndDelete(const std::string& source, const std::string& dest);
// Makes room where a damaged file stands: what is left of it may be worth more than what comes there next. It
// is kept beside, as "<name>.damaged", "<name>.damaged2" and so on.
void SetDamagedFileAside(const std::string& path);
std::unique_ptr<std::istream> OpenStream(const std::string& path);
// 100 ns ticks since the start of year 1, in UTC; 0 when there is no such file.
int64_t GetLastModifiedDateTimeUtc(const std::string& path);

// The path of a file whose name comes from outside. Empty when the name could lead out of the folder; no
// file operation touches anything then.
std::string PathInFolder(std::string_view folder, std::string_view filename);
// The path of what the player has saved under a name, or is about to. A file that someone else has named
// keeps that name, whatever characters it has: what a folder lists can't lead out of it. Empty for no name.
std::string PathOfSaved(const std::string& folder, const std::string& name, std::string_view extension = {});
// The old file stays whole until the new one is. False when nothing was saved.
bool WriteBytes(const std::string& path, std::span<const uint8_t> bytes);
bool WriteBytes(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes);
// Keeps the previous content beside the file, under its name with ".backup" behind.
bool WriteBytesWithBackup(std::string_view folder, std::string_view filename, std::span<const uint8_t> bytes);

std::string ReplaceAll(std::string text, std::string_view part, std::string_view replacement);
std::string Trim(std::string_view text);  // without the white space of any script at its ends
std::string GetFirstWord(std::string_view text);
std::string StripFirstWord(std::string_view text);  // without a blank, the whole text
// Resolves backslash escapes in texts from the web. Throws std::invalid_argument on an unknown one.
std::string DecodeFromUtf8(std::string_view text);
std::string CleanInput(std::string_view text);  // only letters, digits, marks, "_" and "-" stay
std::string GenerateRandomString(int length);
// A "_" before every capital, so that ids stay apart on file systems that ignore case.
std::string GenerateCaseInsenstiveString(std::string_view input);
std::string RemoveInvalidCharsFromFilename(std::string filename);
std::string RemoveInvalidCharsFromPath(std::string directory);
// The name of a file or folder for a text from outside, without invalid characters and separators. A name
// that was valid stays as it is. None for what is left as ".", ".." or nothing.
std::optional<std::string> SafeFileName(std::string_view text);

}  // namespace Utils
