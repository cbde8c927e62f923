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

// Requests with a bearer token and the usual time-out, for engine::Http::Send.
namespace WebRequest {

inline constexpr int WEBREQUEST_TIMEOUT_SECONDS = 30;

// For addresses that the game has put together from WebAddresses, never for one that a reply names.
engine::HttpRequest Post(const std::string& endpoint, const std::string& token, engine::HttpForm form = {});
engine::HttpRequest Get(const std::string& endpoint, const std::string& token);
// For any address: the token goes along only to the web service's own host.
engine::HttpRequest GetTexture(const std::string& endpoint, const std::string& token);

// Sends that with the client's token. Without a texture, the reply's error says why.
using OnTexture = std::function<void(std::shared_ptr<const engine::Texture>, const engine::HttpReply&)>;
engine::Http::Ticket DownloadTexture(const std::string& endpoint, OnTexture onTexture);

// Shipped files. They lie unpacked beside the program, so no request is needed.
std::optional<std::string> ReadAllText(const std::string& filepath);
std::optional<engine::Bytes> ReadAllBytes(const std::string& filepath);

std::string GetErrorMessage(const engine::HttpReply& reply);
// A reply's text for the log: on one line, not too long, and without the secret, should the server repeat it.
std::string TextForLog(const engine::HttpReply& reply, const std::string& secret);
void LogFailure(const engine::HttpReply& reply, const std::string& secret);  // nothing for one that worked

}  // namespace WebRequest
