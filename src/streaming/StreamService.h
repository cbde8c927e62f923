#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/net/Http.h"

// An answer of the stream service.
struct StreamReply {
    const engine::HttpReply& http;
    const std::string& key;  // the one that was sent, which need not be the linked one any more

    bool HasFailed() const { return http.HasFailed(); }
    std::string Error() const;
    std::string TextForLog() const;
    // One line: the first text and the reply, or as a warning the second and the error.
    void Log(const std::string& success, const std::string& failure) const;
};

// Sends requests to the stream service under a streamer's key. The key goes nowhere else.
class StreamService {
  public:
    using OnReply = std::function<void(const StreamReply&)>;

    explicit StreamService(std::string key) : m_Key(std::move(key)) {}

    void Get(const std::string& path, OnReply onReply) const;
    void Post(const std::string& path, engine::HttpForm form, OnReply onReply) const;
    // For a call whose answer changes nothing in the game.
    void PostAndLog(const std::string& path, std::string success, std::string failure) const;

  private:
    void Send(const engine::HttpRequest& request, OnReply onReply) const;

    std::string m_Key;
};
