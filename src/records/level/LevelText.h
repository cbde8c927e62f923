#pragma once

#include <optional>
#include <string>
#include <string_view>

struct SandboxLayoutData;

// Levels in the form in which they are written by hand and reviewed: JSON that leaves out whatever has its
// usual value. It always means the newest version.

// Throws std::invalid_argument for a level of an older version, which first has to be loaded and saved.
std::string LevelToText(const SandboxLayoutData& level);
// None when anything is wrong with the text; the log then says what and where. `file` is the name shown
// there.
std::optional<SandboxLayoutData> LevelFromText(std::string_view text, const std::string& file);
