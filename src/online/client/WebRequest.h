#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Files.h"
#include "engine/net/Http.h"

namespace engine {
class Texture;
}

// Builds requests for engine::Http::Send, with a bearer token and the usual time-out.
namespace WebRequest {

inline constexpr int WEBREQUEST_TIMEOUT_SECONDS = 30;

// Only for addresses that the game has built from WebAddresses. An address from a reply may be a stranger's,
// and must not get the token.
engine::HttpRequest Post(const std::string& endpoint, const std::string& token, engine::HttpForm form = {});
engine::HttpRequest Get(const std::string& endpoint, const std::string& token);
// For any address: only the web service's own host gets the token.
engine::HttpRequest GetTexture(const std::string& endpoint, const std::string& token);

// Sends a GetTexture request with the client's token. If the texture is null, the reply's `error` says why.
using OnTexture = std::function<void(std::shared_ptr<const engine::Texture>, const engine::HttpReply&)>;
engine::Http::RequestId DownloadTexture(const std::string& endpoint, OnTexture onTexture);

// Read files that ship with the game. They lie unpacked beside the program, so no request is needed.
std::optional<std::string> ReadAllText(const std::string& filepath);
std::optional<engine::Bytes> ReadAllBytes(const std::string& filepath);

std::string GetErrorMessage(const engine::HttpReply& reply);
// The reply's text for the log: on one line, shortened, and with `secret` replaced in case the server repeats
// it.
std::string TextForLog(const engine::HttpReply& reply, const std::string& secret);
// Does nothing for a successful reply.
void LogFailure(const engine::HttpReply& reply, const std::string& secret);

}  // namespace WebRequest
