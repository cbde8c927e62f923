#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Like WriteTextFile, for keys and tokens: at no moment can anyone but its owner read the file.
[[nodiscard]] bool WriteSecretFile(const std::string& path, std::string_view text);
// None when the file is missing, or too damaged to hold a key: a service would never be asked with it, and so
// could never refuse it.
std::optional<std::string> ReadSecretFile(const std::string& path);

}  // namespace engine
