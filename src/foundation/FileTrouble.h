#pragma once

#include <cerrno>
#include <string>

#include "engine/core/FileResult.h"

// Words a failed save, open or delete for the player: which file it was, why it failed, and what can be done
// about it.
namespace FileTrouble {

// The result that stands for a file with unusable content.
inline constexpr engine::FileResult Damaged{EILSEQ};

std::string NotSaved(const std::string& name, engine::FileResult result);
std::string NotOpened(const std::string& name, engine::FileResult result);
std::string NotDeleted(const std::string& name, engine::FileResult result);
// Only the explanation, without the name of the file.
std::string Reason(engine::FileResult result);

}  // namespace FileTrouble
