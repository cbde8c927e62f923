#pragma once

#include <cerrno>
#include <string>

// Words a failed save, open or delete for the player: which file it was, why it failed, and what can be done
// about it. Call these right after the failed operation, because they read errno.
namespace FileTrouble {

// The errno that stands for a file with unusable content.
inline constexpr int Damaged = EILSEQ;

std::string NotSaved(const std::string& name);
std::string NotOpened(const std::string& name);
std::string NotDeleted(const std::string& name);
// Only the explanation, without the name of the file.
std::string Reason(int error = errno);

}  // namespace FileTrouble
