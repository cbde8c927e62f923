/*
 * Acts as the streaming service: the game starts a stream, pushes a level, and fetches the bridges
 * that viewers submit for it. Requests about the stream pass through Route, which demands the key,
 * and OnPost adds a fixed reply for those that only change state. Submissions wait in m_Waiting
 * until Consume sends them and moves them to m_LastSent, from which the next answer repeats them.
 */
#include "tests/online/service/StreamRoutes.h"

#include <algorithm>
#include <utility>

#include "foundation/utils/Utils.h"
#include "tests/online/service/JsonWith.h"

using engine::Json;

namespace {

// The prefix makes a viewer's id differ from the name: "anna" has the id "id/anna".
constexpr std::string_view ViewerIdPrefix = "id/";

Json ViewerJson(const std::string& name) {
    return JsonWith({{"id", std::string(ViewerIdPrefix) + name}, {"username", name}});
}

}  // namespace

StreamRoutes::StreamRoutes(WebService& service) : m_Service(service) {
    using Request = WebService::Request;
    using Reply = WebService::Reply;
    // Registered without Route, because here the key comes in a form field and not in the header.
    service.Route("POST /v1/social/authentication/link/with/kelotwitch", [](const Request& request) {
        if (request.Field("twitch_integration_key") != Key) return Reply{422, "{}"};
        return Reply{200, std::string(R"({"twitch_username":")") + Channel + "\"}"};
    });
    // The reply repeats the key, as that of a careless service would. The game must not log it.
    Route("POST", "start", [this](const Request&) {
        isLive = true;
        // A new stream does not repeat what an earlier one was sent. Submissions that still wait
        // are kept.
        m_LastSent.clear();
        return Reply::Of(JsonWith({{"key", Key}, {"can_use_bits", canUseBits}}));
    });
    Route("POST", "push", [this](const Request& request) { return Push(request); });
    Route("GET", "submissions/consume", [this](const Request&) { return Consume(); });
    Route("GET", "users/banned", [this](const Request&) { return BanList(); });
    OnPost("stop", [this](const Request&) { isLive = false; });
    // Accepted, but without effect here.
    OnPost("set/options", [](const Request&) {});
    OnPost("moderators/refresh", [](const Request&) {});
    // Bans are keyed by id, so a repeated ban or the lifting of an unknown one changes nothing.
    OnPost("user/{}/ban", [this](const Request& request) { banned.insert(request.parameters[0]); });
    OnPost("user/{}/ban/lift", [this](const Request& request) { banned.erase(request.parameters[0]); });
    OnPost("users/banned/flush", [this](const Request&) { banned.clear(); });
    OnPost("submission/{}/accept",
           [this](const Request& request) { accepted.push_back(request.parameters[0]); });
}

void StreamRoutes::Route(const std::string& method, const std::string& path, WebService::Handler handler) {
    m_Service.Route(method + " " + WebService::Stream + "streamer/stream/" + path,
                    [handler = std::move(handler)](const WebService::Request& request) {
                        // Without the key the handler does not run, so a refused request leaves
                        // the state as it was.
                        const bool hasKey = request.authorization == std::string("Bearer ") + Key;
                        return hasKey ? handler(request) : WebService::Reply{401, "{}"};
                    });
}

void StreamRoutes::OnPost(const std::string& path, std::function<void(const WebService::Request&)> act) {
    Route("POST", path, [act = std::move(act)](const WebService::Request& request) {
        act(request);
        return WebService::Reply{200, "{}"};
    });
}

StreamRoutes::Submission& StreamRoutes::Submit(const std::string& viewer, const engine::Bytes& bridge,
                                               int bits) {
    return SubmitAddress(viewer, m_Service.Store(Utils::ZipPayload(bridge)), bits);
}

StreamRoutes::Submission& StreamRoutes::SubmitAddress(const std::string& viewer, const std::string& payload,
                                                      int bits) {
    // Takes the hash of the level pushed last at this moment. A later push does not change
    // submissions that already wait.
    m_Waiting.push_back({"s" + std::to_string(++m_NumSubmissions), viewer, payload, levelHash, bits});
    return m_Waiting.back();
}

WebService::Reply StreamRoutes::Push(const WebService::Request& request) {
    const auto file = request.files.find("payload");
    // The missing file must be tested first, as the hash check dereferences the iterator. On
    // either failure the former level and its hash stay.
    if (file == request.files.end() ||
        !Utils::VerifyMD5Hash(file->second.bytes, request.Field("payload_hash")))
        return {422, "{}"};
    level = Utils::UnZipPayload(file->second.bytes);
    levelHash = request.Field("level_hash");
    return {200, "{}"};
}

WebService::Reply StreamRoutes::Consume() {
    Json list = Json::NewArray();
    const auto add = [&](const Submission& submission) {
        list.Add(JsonWith({{"id", submission.id},
                           {"owner", ViewerJson(submission.viewer)},
                           {"payload", submission.payload},
                           {"level_hash", submission.levelHash},
                           {"twitch_bits_used", submission.bits}}));
    };
    std::ranges::for_each(m_LastSent, add);  // once more, as that answer may have got lost
    std::ranges::for_each(m_Waiting, add);
    // Replaces the previous batch, so a submission is sent at most twice. If s1 waits, and s2
    // comes after the first answer, the answers hold s1, then s1 and s2, then s2. The same id can
    // thus arrive again.
    m_LastSent = std::exchange(m_Waiting, {});
    return WebService::Reply::Of(list);
}

WebService::Reply StreamRoutes::BanList() const {
    Json list = Json::NewArray();
    // Undoes the prefix to get the name, so each banned id must begin with it.
    for (const std::string& id : banned) list.Add(ViewerJson(id.substr(ViewerIdPrefix.size())));
    return WebService::Reply::Of(list);
}
