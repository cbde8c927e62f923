#pragma once

#include <cerrno>
#include <string>

// What a player reads when something of his can't be saved, opened or deleted: what it is, and what he can do
// about it. To be asked right after the attempt, while errno still tells the reason.
namespace FileTrouble {

inline constexpr int Damaged = EILSEQ;

std::string NotSaved(const std::string& name);
std::string NotOpened(const std::string& name);
std::string NotDeleted(const std::string& name);
std::string Reason(int error = errno);

}  // namespace FileTrouble
