#include "online/rankings/Manifests.h"

#include "engine/core/Log.h"
#include "foundation/utils/Utils.h"
#include "online/client/ReplyReaders.h"
#include "online/client/WebAddresses.h"
#include "online/client/WebRequest.h"

namespace Manifests {

std::string Address(std::string_view path) {
    return WebAddresses::Get().m_ContentEndpoint + "manifests/" + std::string(path);
}

std::optional<engine::Json> ReadJson(const engine::HttpReply& reply, const std::string& warning,
                                     bool (engine::Json::*isRight)() const) {
    if (reply.HasFailed()) Warn(warning, WebRequest::GetErrorMessage(reply));
    if (reply.HasFailed() || reply.body.empty()) return std::nullopt;
    // If a truncated file counted as an empty list, the player would be shown at rank 1 until the game ends.
    if (engine::Json json = ResponseData::ParseReply(reply.Text()); (json.*isRight)()) return json;
    Warn(warning, "The file is damaged, too large or another one");
    return std::nullopt;
}

void Warn(const std::string& warning, std::string_view reason) {
    engine::LogWarning(Utils::ReplaceAll(warning, "{0}", reason));
}

}  // namespace Manifests
