#pragma once

#include <optional>
#include <string>

namespace engine {

// Reads a key or a token for a service. Returns nothing if the file is missing or its content can't be one. A
// request with such a token couldn't even be sent, so the service would never say that the token is invalid.
std::optional<std::string> ReadSecretFile(const std::string& path);

}  // namespace engine
