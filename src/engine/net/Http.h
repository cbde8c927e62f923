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

struct HttpRequest {
    std::string url;
    HttpMethod method = HttpMethod::Get;
    HttpForm form{};                           // the body of a POST or PUT
    std::optional<std::string> bearerToken{};  // never follows a redirect to another host, port or scheme
    float timeoutSeconds = 0.0f;               // on the wall clock; without one, only a silent line ends it
    size_t mostBytes = Limits::downloadBytes;  // a longer reply is a network error
};

struct HttpReply {
    long status = 0;  // 0 when no whole answer has come
    std::vector<uint8_t> body;
    std::string error;  // of either kind

    bool IsNetworkError() const { return status == 0; }
    bool IsHttpError() const { return status >= 400; }
    bool HasFailed() const { return IsNetworkError() || IsHttpError(); }
    std::string_view Text() const { return {reinterpret_cast<const char*>(body.data()), body.size()}; }
};

// Requests to the web, in http and https only, side by side on the main thread. Each is answered exactly
// once, at the start of a later frame, in the order in which they end: also those that could not be sent.
namespace Http {

using OnReply = std::function<void(const HttpReply&)>;
using Ticket = uint64_t;  // never 0

Ticket Send(const HttpRequest& request, OnReply onReply);
Ticket Get(const std::string& url, OnReply onReply, float timeoutSeconds = 0.0f);
void Cancel(Ticket ticket);  // it gets no answer; nothing happens to one that has ended
void CancelAll();

int CountUnanswered();
std::vector<std::string> UrlsOnTheWire();  // of those whose end has not come
// For who has nothing to draw: moves bytes, and sleeps until there are more, this long at most. Answers none.
void Wait(float seconds);

void Update();  // for the frame loop

}  // namespace Http
}  // namespace engine
