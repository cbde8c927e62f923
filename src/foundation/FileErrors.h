#pragma once

#include <cerrno>
#include <string>

#include "engine/core/FileResult.h"

// Describes a failed save, open or delete for the player: which file it was, why it failed, and what can be
// done about it.
namespace FileErrors {

// The result that stands for a file with unusable content.
inline constexpr engine::FileResult Damaged{EILSEQ};

std::string DescribeFailedSave(const std::string& name, engine::FileResult result);
std::string DescribeFailedOpen(const std::string& name, engine::FileResult result);
std::string DescribeFailedDelete(const std::string& name, engine::FileResult result);
// Only the explanation, without the name of the file.
std::string DescribeReason(engine::FileResult result);

}  // namespace FileErrors
