#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Json.h"

namespace engine {
struct HttpReply;
}

// The files that the content endpoint publishes for all players. They are fetched without a token.
namespace Manifests {

std::string Address(std::string_view path);  // below "manifests/"

// None for an empty reply, and none with the warning, which has "{0}" for the reason, for one that failed
// or is no JSON.
std::optional<engine::Json> ReadJson(const engine::HttpReply& reply, const std::string& warning);
void Warn(const std::string& warning, std::string_view reason);

}  // namespace Manifests
