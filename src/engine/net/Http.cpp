#include "engine/net/Http.h"

#include <chrono>
#include <deque>
#include <future>
#include <map>
#include <utility>

#include "engine/core/Worker.h"
#include "engine/net/HttpTransfer.h"
#include "engine/net/Url.h"

namespace engine::Http {
namespace {

// A request that hasn't been answered yet, with the callback for its reply.
struct Exchange {
    Exchange(const HttpRequest& request, CURLM* multi, OnReply call)
        : transfer(request, multi), prepare(request.prepare), onReply(std::move(call)) {}

    void PrepareReply() {
        static Worker worker;
        if (!prepare || transfer.Reply()->HasFailed()) return;
        prepared = worker.Run([prepare = prepare, reply = transfer.Reply()] { prepare(*reply); });
    }
    bool IsReady() const {
        return transfer.HasEnded() &&
               (!prepared.valid() || prepared.wait_for(std::chrono::seconds(0)) == std::future_status::ready);
    }

    HttpTransfer transfer;
    std::function<void(const HttpReply&)> prepare;
    std::future<void> prepared;  // invalid if there is nothing to prepare
    OnReply onReply;
};

struct Session {
    CURLM* multi = nullptr;  // null until the first request to a valid address
    std::map<RequestId, Exchange> pending;
    std::deque<RequestId> completed;  // Update() calls their callbacks in this order
    RequestId lastId = 0;
};

// Created by the first request and never freed, because objects that are destroyed while the program ends may
// still cancel requests.
Session* session = nullptr;

// Sends and receives what it can without waiting, and notes the requests that are complete.
void PumpTransfers() {
    if (!session->multi) return;
    int left = 0;
    Curl().curl_multi_perform(session->multi, &left);
    while (const CURLMsg* message = Curl().curl_multi_info_read(session->multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        for (auto& [id, exchange] : session->pending) {
            if (!exchange.transfer.Has(message->easy_handle)) continue;
            exchange.transfer.End(message->data.result);
            exchange.PrepareReply();
            session->completed.push_back(id);
            break;
        }
    }
}

}  // namespace

RequestId Send(const HttpRequest& request, OnReply onReply) {
    if (!session) session = new Session;
    if (!session->multi && Url::IsWeb(request.url)) session->multi = Curl().curl_multi_init();
    const RequestId id = ++session->lastId;
    const auto added = session->pending.try_emplace(id, request, session->multi, std::move(onReply));
    if (added.first->second.transfer.HasEnded()) session->completed.push_back(id);
    return id;
}

RequestId Get(const std::string& url, OnReply onReply, float timeoutSeconds) {
    return Send({.url = url, .timeoutSeconds = timeoutSeconds}, std::move(onReply));
}

void Cancel(RequestId id) {
    // extract() takes it out of the map before its callback is destroyed, because that may cancel other
    // requests.
    if (session) session->pending.extract(id);
}

void CancelAll() {
    while (CountPending() > 0) Cancel(session->pending.begin()->first);
}

int CountPending() {
    return session ? static_cast<int>(session->pending.size()) : 0;
}

std::vector<std::string> RunningUrls() {
    std::vector<std::string> urls;
    if (!session) return urls;
    for (const auto& [id, exchange] : session->pending)
        if (!exchange.IsReady()) urls.push_back(exchange.transfer.CurrentUrl());
    return urls;
}

void Wait(float seconds) {
    if (RunningUrls().empty()) return;
    Curl().curl_multi_poll(session->multi, nullptr, 0, static_cast<int>(seconds * 1000.0f), nullptr);
    PumpTransfers();
}

void Update() {
    if (CountPending() == 0) return;
    PumpTransfers();
    // Callbacks may send and cancel requests. What they send is answered in a later frame.
    for (size_t count = session->completed.size(); count > 0; count--) {
        const auto first = session->pending.find(session->completed.front());
        const bool isCancelled = first == session->pending.end();
        if (!isCancelled && !first->second.IsReady()) return;  // later replies wait, too, to keep the order
        session->completed.pop_front();
        if (isCancelled) continue;
        const auto entry = session->pending.extract(first);
        if (entry.mapped().onReply) entry.mapped().onReply(*entry.mapped().transfer.Reply());
    }
}

}  // namespace engine::Http
