#pragma once

#include <optional>
#include <string>
#include <string_view>

struct SandboxLayoutData;

// Levels as JSON text, for levels that are written and reviewed by hand. Fields with default values are left
// out. The text has no version number and always means the newest version.

// Throws std::invalid_argument for a level of an older version. Loading and saving that level in the game
// updates it.
std::string LevelToText(const SandboxLayoutData& level);
// Returns nothing if the text has any error, and logs what is wrong and where. `file` is the name that these
// log lines show.
std::optional<SandboxLayoutData> LevelFromText(std::string_view text, const std::string& file);
