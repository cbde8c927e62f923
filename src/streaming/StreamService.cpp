/*
 * Sends requests with the streamer's key and hands the answers to callbacks as StreamReply. Get
 * and Post build the request and pass it to Send; PostAndLog is a Post with an empty form whose
 * callback only writes to the log.
 */
#include "streaming/StreamService.h"

#include "engine/core/Log.h"
#include "online/client/WebAddresses.h"
#include "online/client/WebRequest.h"

std::string StreamReply::Error() const {
    return WebRequest::GetErrorMessage(http);
}

std::string StreamReply::TextForLog() const {
    return WebRequest::TextForLog(http, key);
}

void StreamReply::Log(const std::string& success, const std::string& failure) const {
    if (HasFailed())
        engine::LogWarning(failure + Error());
    else
        engine::LogInfo(success + TextForLog());
}

void StreamService::Get(const std::string& path, OnReply onReply) const {
    Send(WebRequest::Get(WebAddresses::Get().m_StreamService + path, m_Key), std::move(onReply));
}

void StreamService::Post(const std::string& path, engine::HttpForm form, OnReply onReply) const {
    Send(WebRequest::Post(WebAddresses::Get().m_StreamService + path, m_Key, std::move(form)),
         std::move(onReply));
}

void StreamService::PostAndLog(const std::string& path, std::string success, std::string failure) const {
    Post(path, {}, [success = std::move(success), failure = std::move(failure)](const StreamReply& reply) {
        reply.Log(success, failure);
    });
}

void StreamService::Send(const engine::HttpRequest& request, OnReply onReply) const {
    // The lambda owns the key and the callback, so the StreamService may be destroyed before the
    // reply arrives. StreamReply only refers to `http` and `key`, so a callback must not keep it
    // after returning.
    engine::Http::Send(request, [key = m_Key, onReply = std::move(onReply)](const engine::HttpReply& http) {
        onReply({http, key});
    });
}
