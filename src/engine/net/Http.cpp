#include "engine/net/Http.h"

#include <map>
#include <utility>

#include "engine/net/HttpTransfer.h"
#include "engine/net/Url.h"

namespace engine::Http {
namespace {

struct Exchange {
    Exchange(const HttpRequest& request, CURLM* multi, OnReply call)
        : transfer(request, multi), onReply(std::move(call)) {}
    HttpTransfer transfer;
    OnReply onReply;
};

struct Session {
    CURLM* multi = nullptr;  // until there is something to send
    std::map<Ticket, Exchange> unanswered;
    std::vector<Ticket> ended;  // in that order
    Ticket lastTicket = 0;
};

// Made by the first request, and left to the end of the process: a listener that dies with it may cancel.
Session* session = nullptr;

void MoveBytes() {
    if (!session->multi) return;
    int left = 0;
    Curl().curl_multi_perform(session->multi, &left);
    while (const CURLMsg* message = Curl().curl_multi_info_read(session->multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        for (auto& [ticket, exchange] : session->unanswered) {
            if (!exchange.transfer.Has(message->easy_handle)) continue;
            exchange.transfer.End(message->data.result);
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
    if (session) session->unanswered.extract(ticket);  // out of the map before its listener dies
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
        if (!exchange.transfer.HasEnded()) urls.push_back(exchange.transfer.CurrentUrl());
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
    // Listeners may send and cancel. What they send is answered in another frame.
    for (const Ticket ticket : std::exchange(session->ended, {})) {
        const auto entry = session->unanswered.extract(ticket);
        if (entry && entry.mapped().onReply) entry.mapped().onReply(entry.mapped().transfer.Reply());
    }
}

}  // namespace engine::Http
