#pragma once

#include <optional>
#include <string>

namespace engine {

// A key or token. None when the file is missing, or too damaged to hold one: a service would never be asked
// with it, and so could never refuse it.
std::optional<std::string> ReadSecretFile(const std::string& path);

}  // namespace engine
