#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/net/Http.h"

// A reply of the stream service.
struct StreamReply {
    const engine::HttpReply& http;
    const std::string& key;  // the key that was sent; by now the game may be linked with another one

    bool HasFailed() const { return http.HasFailed(); }
    std::string Error() const;
    std::string TextForLog() const;
    // Logs one line: `success` and the reply's text, or as a warning `failure` and the error.
    void Log(const std::string& success, const std::string& failure) const;
};

// Sends requests to the stream service with a streamer's key. The key is sent nowhere else.
class StreamService {
  public:
    using OnReply = std::function<void(const StreamReply&)>;

    explicit StreamService(std::string key) : m_Key(std::move(key)) {}

    void Get(const std::string& path, OnReply onReply) const;
    void Post(const std::string& path, engine::HttpForm form, OnReply onReply) const;
    // For calls whose reply is only logged.
    void PostAndLog(const std::string& path, std::string success, std::string failure) const;

  private:
    void Send(const engine::HttpRequest& request, OnReply onReply) const;

    std::string m_Key;
};
