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
    std::map<Ticket, Exchange> unanswered;
    std::deque<Ticket> ended;  // requests that are complete; Update() calls their callbacks in this order
    Ticket lastTicket = 0;
};

// Created by the first request and never freed, because objects that are destroyed while the program ends may
// still cancel requests.
Session* session = nullptr;

// Sends and receives what it can without waiting, and notes the requests that are complete.
void MoveBytes() {
    if (!session->multi) return;
    int left = 0;
    Curl().curl_multi_perform(session->multi, &left);
    while (const CURLMsg* message = Curl().curl_multi_info_read(session->multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        for (auto& [ticket, exchange] : session->unanswered) {
            if (!exchange.transfer.Has(message->easy_handle)) continue;
            exchange.transfer.End(message->data.result);
            exchange.PrepareReply();
            session->ended.push_back(ticket);
            break;
        }
    }
}

}  // namespace

Ticket Send(const HttpRequest& request, OnReply onReply) {
    if (!session) session = new Session;
    if (!session->multi && Url::IsWeb(request.url)) session->multi = Curl().curl_multi_init();
    const Ticket ticket = ++session->lastTicket;
    const auto added = session->unanswered.try_emplace(ticket, request, session->multi, std::move(onReply));
    if (added.first->second.transfer.HasEnded()) session->ended.push_back(ticket);
    return ticket;
}

Ticket Get(const std::string& url, OnReply onReply, float timeoutSeconds) {
    return Send({.url = url, .timeoutSeconds = timeoutSeconds}, std::move(onReply));
}

void Cancel(Ticket ticket) {
    // extract() takes it out of the map before its callback is destroyed, because that may cancel other
    // requests.
    if (session) session->unanswered.extract(ticket);
}

void CancelAll() {
    while (CountUnanswered() > 0) Cancel(session->unanswered.begin()->first);
}

int CountUnanswered() {
    return session ? static_cast<int>(session->unanswered.size()) : 0;
}

std::vector<std::string> UrlsOnTheWire() {
    std::vector<std::string> urls;
    if (!session) return urls;
    for (const auto& [ticket, exchange] : session->unanswered)
        if (!exchange.IsReady()) urls.push_back(exchange.transfer.CurrentUrl());
    return urls;
}

void Wait(float seconds) {
    if (UrlsOnTheWire().empty()) return;
    Curl().curl_multi_poll(session->multi, nullptr, 0, static_cast<int>(seconds * 1000.0f), nullptr);
    MoveBytes();
}

void Update() {
    if (CountUnanswered() == 0) return;
    MoveBytes();
    // Callbacks may send and cancel requests. What they send is answered in a later frame.
    for (size_t count = session->ended.size(); count > 0; count--) {
        const auto first = session->unanswered.find(session->ended.front());
        const bool isCancelled = first == session->unanswered.end();
        if (!isCancelled && !first->second.IsReady()) return;  // later replies wait, too, to keep the order
        session->ended.pop_front();
        if (isCancelled) continue;
        const auto entry = session->unanswered.extract(first);
        if (entry.mapped().onReply) entry.mapped().onReply(*entry.mapped().transfer.Reply());
    }
}

}  // namespace engine::Http
