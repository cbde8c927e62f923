#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Json.h"

namespace engine {
struct HttpReply;
}

// Files that the content endpoint publishes for all players. They are downloaded without a token.
namespace Manifests {

std::string Address(std::string_view path);  // address of a file below "manifests/"

// Returns nullopt for an empty reply, a failed request or JSON of another kind. In the last
// two cases it logs `warning`, with the reason in place of "{0}".
std::optional<engine::Json> ReadJson(const engine::HttpReply& reply, const std::string& warning,
                                     bool (engine::Json::*isRight)() const);
void Warn(const std::string& warning, std::string_view reason);

}  // namespace Manifests
