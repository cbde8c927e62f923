#pragma once

#include <string>
#include <string_view>

namespace engine {

// Like WriteTextFile, for keys and tokens: at no moment can anyone but its owner read the file.
[[nodiscard]] bool WriteSecretFile(const std::string& path, std::string_view text);

}  // namespace engine
