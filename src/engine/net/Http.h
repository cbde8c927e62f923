#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Limits.h"
#include "engine/net/HttpForm.h"

namespace engine {

enum class HttpMethod { Post, Put, Get, Delete };

struct HttpReply {
    long status = 0;  // 0 if no complete reply has come
    std::vector<uint8_t> body{};
    std::string error{};  // describes the network or HTTP error; empty on success
    // A network error that trying again can't mend: the address is none of the web, or the reply too large.
    bool isRefused = false;

    bool IsNetworkError() const { return status == 0; }
    bool IsHttpError() const { return status >= 400; }
    bool HasFailed() const { return IsNetworkError() || IsHttpError(); }
    std::string_view Text() const { return {reinterpret_cast<const char*>(body.data()), body.size()}; }
};

struct HttpRequest {
    std::string url;
    HttpMethod method = HttpMethod::Get;
    HttpForm form{};  // the body of a POST or PUT
    // Not sent along with a redirect to another host, port or scheme.
    std::optional<std::string> bearerToken{};
    // In real time; 0 means no limit, but a connection that stays silent for a minute fails.
    float timeoutSeconds = 0.0f;
    size_t maxBytes = Limits::downloadBytes;  // a longer reply counts as a network error
    // Runs on another thread when a successful reply has come, before the callback does: for work that would
    // delay a frame, such as decoding a picture.
    std::function<void(const HttpReply&)> prepare{};
};

// Sends requests over http and https, many at a time, without blocking the main thread. The callback of each
// request is called exactly once, at the start of a later frame, in the order in which the requests end. This
// includes requests that couldn't be sent.
namespace Http {

using OnReply = std::function<void(const HttpReply&)>;
using RequestId = uint64_t;  // never 0

RequestId Send(const HttpRequest& request, OnReply onReply);
RequestId Get(const std::string& url, OnReply onReply, float timeoutSeconds = 0.0f);
void Cancel(RequestId id);  // its callback won't be called; does nothing if the request was already answered
void CancelAll();

int CountPending();
// Addresses of the requests that are still running, or whose replies are still being prepared.
std::vector<std::string> RunningUrls();
// Waits until there is network traffic, but no longer than this, and handles it. Calls no callbacks. For
// programs that draw no frames.
void Wait(float seconds);

void Update();  // called by the frame loop

}  // namespace Http
}  // namespace engine
