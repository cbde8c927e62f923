/*
 * Builds the requests for the web service and its pictures, and turns replies into textures,
 * messages and log lines. Get sets the address, token and time-out, and both Post and GetTexture
 * start from its result. DownloadTexture sends such a request and decodes the picture in the
 * request's `prepare` step, before its completion handler hands it on.
 */
#include "online/client/WebRequest.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/net/Url.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Texture.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "online/client/TnManager.h"

namespace WebRequest {

using engine::HttpReply;
using engine::HttpRequest;

HttpRequest Post(const std::string& endpoint, const std::string& token, engine::HttpForm form) {
    HttpRequest request = Get(endpoint, token);
    request.method = engine::HttpMethod::Post;
    request.form = std::move(form);
    return request;
}

HttpRequest Get(const std::string& endpoint, const std::string& token) {
    return {.url = endpoint, .bearerToken = token, .timeoutSeconds = WEBREQUEST_TIMEOUT_SECONDS};
}

HttpRequest GetTexture(const std::string& endpoint, const std::string& token) {
    HttpRequest request = Get(endpoint, token);
    // The token that Get has set is taken out again unless the address shares its origin with the
    // service.
    if (!engine::Url::HaveSameOrigin(endpoint, TnManager::apiAuthedPrefix())) request.bearerToken.reset();
    return request;
}

engine::Http::RequestId DownloadTexture(const std::string& endpoint, OnTexture onTexture) {
    // Both lambdas outlive this call, so they share ownership of the slot that `prepare` fills and
    // the handler empties.
    const auto texture = std::make_shared<std::shared_ptr<engine::Texture>>();
    HttpRequest request = GetTexture(endpoint, TnManager::Token());
    request.prepare = [texture](const HttpReply& reply) { *texture = engine::DecodePicture(reply.body); };
    return engine::Http::Send(request, [texture, onTexture = std::move(onTexture)](const HttpReply& reply) {
        // No texture although the request succeeded means that decoding failed. The reply then has
        // no error text of its own, so one is made up, with the status kept.
        if (*texture || reply.HasFailed()) return onTexture(std::move(*texture), reply);
        onTexture(nullptr, {reply.status, {}, "The picture is damaged or too large"});
    });
}

std::optional<std::string> ReadAllText(const std::string& filepath) {
    return engine::ReadTextFile(filepath);
}

std::optional<engine::Bytes> ReadAllBytes(const std::string& filepath) {
    return engine::ReadFile(filepath);
}

std::string GetErrorMessage(const HttpReply& reply) {
    return reply.error.empty() ? Localize::Get("WARN_UNKNOWN_ERROR") : reply.error;
}

std::string TextForLog(const HttpReply& reply, const std::string& secret) {
    constexpr size_t MaxBytes = 2000;
    std::string text(reply.Text());
    // Must come before the shortening: a secret that straddles byte 2000 would be cut, no longer
    // match, and leave its first part in the log.
    if (!secret.empty()) text = Utils::ReplaceAll(std::move(text), secret, "***");
    if (text.size() > MaxBytes) text.replace(MaxBytes, std::string::npos, "...");
    std::ranges::replace_if(
        text, [](unsigned char c) { return c < ' '; }, ' ');
    return text;
}

void LogFailure(const HttpReply& reply, const std::string& secret) {
    if (reply.IsNetworkError()) engine::LogWarning("FAILURE CODE: Network Error REASON: " + reply.error);
    if (!reply.IsHttpError()) return;
    const std::string reason = reply.body.empty() ? "UNKNOWN" : TextForLog(reply, secret);
    engine::LogWarning("FAILURE CODE: " + std::to_string(reply.status) + " REASON: " + reason);
}

}  // namespace WebRequest
