/*
 * Asks the web service for the signed-in player's record and passes it to Workshop, which keeps it
 * as the local user.
 */
#include "online/workshop/WorkshopBootstrap.h"

#include "engine/core/Log.h"
#include "online/client/ReplyReaders.h"
#include "online/client/TnManager.h"
#include "online/client/WebRequest.h"
#include "online/workshop/Workshop.h"

void WorkshopBootstrap::DownloadAsync(OnBootstrapCompleteDelegate callback) {
    const std::string token = TnManager::Token();
    engine::HttpRequest request =
        WebRequest::Get(TnManager::apiAuthedPrefix() + "user/me/game/bootstrap/v3", token);
    request.timeoutSeconds = WORKSHOP_BOOTSTRAP_TIMEOUT_SECONDS;
    engine::LogInfo(request.url);

    engine::Http::Send(request, [token, callback](const engine::HttpReply& reply) {
        // A failed request, an empty body and a reply that can't be parsed all leave json empty,
        // so the local user stays as it was.
        const bool hasText = !reply.HasFailed() && !reply.body.empty();
        const auto json = hasText ? ResponseData::ParseReplyWithinLimits(reply.Text()) : std::nullopt;
        if (json) {
            engine::LogInfo(WebRequest::TextForLog(reply, token));
            Workshop::SetLocalUser(ResponseData::Read<ResponseData::User>(*json));
        }
        // The flags are set before the callback runs, so it can read the outcome from them.
        // m_Complete also becomes true after a failure.
        m_Complete = true;
        (json ? m_Succeeded : m_Failed) = true;
        if (callback) callback(reply.status);
        WebRequest::LogFailure(reply, token);
    });
}
