/*
 * Sends real requests through the engine's HTTP client to a web service inside the test, and
 * checks both what arrives there and what the callbacks receive. Callbacks don't run within Send:
 * the service has to answer and the client has to be updated first. Most tests leave that to
 * Settle, while those about timing call Http::Wait and Http::Update themselves. Covered are forms,
 * failures, redirects with tokens, the order of replies, cancelling, and preparing a reply in the
 * background. The last test compares origins of addresses and needs no network.
 */
#include "engine/net/Http.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <latch>

#include "engine/net/Url.h"
#include "tests/online/service/WebService.h"

using namespace engine;

namespace {

class HttpExchange : public testing::Test {
  protected:
    // Sends the request to the test's own web service, and returns the single reply.
    HttpReply Fetch(const HttpRequest& request) {
        std::vector<HttpReply> replies;
        Http::Send(request, [&](const HttpReply& reply) { replies.push_back(reply); });
        // A callback that ran within Send would reach callers before they have stored the
        // request's id.
        EXPECT_TRUE(replies.empty());
        service.Settle();
        EXPECT_EQ(replies.size(), 1u) << request.url;
        return replies.at(0);
    }

    WebService service;
};

// Requests to this machine must not go through the proxy. The title contains what separates fields in both
// formats, to see that it is escaped.
TEST_F(HttpExchange, FormsArriveAsTheyWereFilledAlsoWithAProxySet) {
    setenv("http_proxy", "http://127.0.0.1:9", 1);
    // An exception for this machine in these variables would let the test pass without the client
    // doing anything about the proxy.
    unsetenv("no_proxy");
    unsetenv("NO_PROXY");
    service.Route("POST /form", [](const auto&) { return WebService::Reply{201, "made"}; });
    HttpRequest request{service.Address("/form"), HttpMethod::Post};
    EXPECT_EQ(Fetch(request).Text(), "made");
    // A POST without any fields is still sent, with an empty body.
    EXPECT_EQ(service.Last("").body, "");

    const std::string title = "a&b=ü +\r\n--form-boundary-0-x--\r\n";
    request.form.AddField("title", title);
    request.form.AddField("count", -3);
    const std::map<std::string, std::string> fields{{"title", title}, {"count", "-3"}};
    EXPECT_EQ(Fetch(request).status, 201);
    EXPECT_EQ(service.Last("").fields, fields);
    EXPECT_EQ(service.Last("").contentType, "application/x-www-form-urlencoded");

    // Zeros and a line break inside the file show whether its bytes arrive by length, and not up
    // to some end mark.
    const Bytes file{0, 255, '\r', '\n', 0};
    request.form.AddBinaryData("payload", file, "file.zip", "zip");
    Fetch(request);
    EXPECT_EQ(service.Last("").fields, fields);
    const WebService::File& arrived = service.Last("").files.at("payload");
    EXPECT_EQ(std::tie(arrived.bytes, arrived.filename, arrived.contentType),
              std::tuple(file, "file.zip", "zip"));
}

// The requests: no or wrong addresses, forbidden protocols, a closed port, a reply that is cut off, redirects
// to a file and in a circle, a token that would add a header, and a reply that is larger than allowed.
TEST_F(HttpExchange, WhatGoesWrongIsANetworkErrorWithoutABody) {
    const std::string file = service.StoreAt("/file", std::string(1000, 'x'));
    service.AnswerNext("/cut", {200, "half of it", "", true});
    service.AnswerNext("/local", {302, "", "file:///etc/passwd"});
    // Each answer leads back to the same address, so the client itself has to give up.
    service.AnswerNext("/circle", {302, "", "/circle"}, 100);
    const HttpRequest requests[] = {{""},
                                    {"item/7/read"},
                                    {"file:///etc/passwd"},
                                    {"ftp://127.0.0.1/x"},
                                    {"http://127.0.0.1:9/"},
                                    {service.Address("/cut")},
                                    {service.Address("/local")},
                                    {service.Address("/circle")},
                                    {.url = file, .bearerToken = "x\r\nHost: y"},
                                    {.url = file, .maxBytes = 999}};
    for (const HttpRequest& request : requests) {
        const HttpReply reply = Fetch(request);
        EXPECT_TRUE(reply.IsNetworkError()) << request.url;
        EXPECT_TRUE(reply.body.empty()) << request.url;
        EXPECT_FALSE(reply.error.empty()) << request.url;
        // A closed port or a cut reply may be fine at the next try. The others would fail again in
        // the same way, so they count as refused.
        const bool mayWorkLater = request.url.ends_with(":9/") || request.url.ends_with("/cut");
        EXPECT_EQ(reply.isRefused, !mayWorkLater) << request.url;
    }
    // The limit is inclusive: 1000 bytes pass with a limit of 1000, but failed above with 999.
    EXPECT_EQ(Fetch({.url = file, .maxBytes = 1000}).body.size(), 1000u);
    // An answer with an error status is a different kind of failure from getting no proper answer.
    EXPECT_TRUE(Fetch({service.Address("/missing")}).IsHttpError());

    // The loop never lets the service serve, so only the limit of 0.02 seconds can end the
    // request.
    bool hasFailed = false;  // a request that gets no answer in time
    Http::Get(
        file, [&](const HttpReply& reply) { hasFailed = reply.IsNetworkError(); }, 0.02f);
    while (!Http::RunningUrls().empty()) Http::Wait(0.01f);
    Http::Update();
    EXPECT_TRUE(hasFailed);
}

// A token must not reach a host to which it doesn't belong.
TEST_F(HttpExchange, ATokenFollowsRedirectsOnlyWithinItsHost) {
    WebService foreign(WebService::Role::Foreign);
    // The first redirect stays on the same service and keeps the token, the second leaves it and
    // must drop the token.
    service.AnswerNext("/first", {302, "", "/second"});
    service.AnswerNext("/second", {302, "", foreign.StoreAt("/third", "there")});
    EXPECT_EQ(Fetch({.url = service.Address("/first"), .bearerToken = "key"}).Text(), "there");
    EXPECT_EQ(service.Last("/second").authorization, "Bearer key");
    // nullopt means that the header is missing altogether, not that it is empty.
    EXPECT_EQ(foreign.Last("/third").authorization, std::nullopt);
}

// "a" waits until the end, "b" is cancelled and "c" is answered first.
TEST_F(HttpExchange, RepliesComeAsTheyEndAndNotAtAllAfterACancel) {
    std::string heard;
    const auto get = [&](const std::string& name) {
        return Http::Get(service.StoreAt("/" + name, name),
                         [&](const HttpReply& reply) { heard += reply.Text(); });
    };
    // Holding the replies lets the test decide their order, instead of the network's timing.
    service.Hold("");
    get("a");
    const Http::RequestId b = get("b");
    get("c");
    // Brings the requests to the service first, so that "b" is cancelled while it is under way.
    service.Settle();
    Http::Cancel(b);
    service.Release("/c");
    service.Settle();
    service.Release("");
    service.Settle();
    EXPECT_EQ(heard, "ca");
    // A cancelled request must not stay in the count.
    EXPECT_EQ(Http::CountPending(), 0);
}

TEST_F(HttpExchange, AReplyThatIsPreparedHoldsUpThoseBehindItButNotTheFrame) {
    // Atomic, because prepare runs in another thread. If it ran in this one, the latch would block
    // forever, as it is only opened further below.
    std::atomic<bool> hasBegun = false;
    std::latch mayEnd(1);
    HttpRequest slow{service.StoreAt("/slow", "slow")};
    slow.prepare = [&](const HttpReply& reply) {
        hasBegun = reply.Text() == "slow";
        mayEnd.wait();
    };
    std::string heard;
    const auto hear = [&](const HttpReply& reply) { heard += reply.Text(); };
    // Updates just once, after the condition holds, so that replies which are ready by then get
    // their chance to be heard.
    const auto serveUntil = [&](const auto& isOver) {
        for (; !isOver(); Http::Wait(0.001f)) service.Serve();
        Http::Update();
    };
    const Http::RequestId first = Http::Send(slow, hear);
    serveUntil([&] { return hasBegun.load(); });
    Http::Get(service.StoreAt("/quick", "quick"), hear);
    serveUntil([] { return Http::RunningUrls().size() == 1; });
    // "quick" comes behind "slow", which is still being prepared, so neither may be heard yet.
    EXPECT_EQ(heard, "");
    // Cancelling frees the reply behind it at the next update, although the preparation still
    // hangs at the latch.
    Http::Cancel(first);
    Http::Update();
    EXPECT_EQ(heard, "quick");
    // The latch stays open from now on, so the second request with the same prepare function runs
    // through.
    mayEnd.count_down();
    EXPECT_EQ(Fetch(slow).Text(), "slow");
    // The cancelled request stays silent even after its preparation could end.
    EXPECT_EQ(heard, "quick");
}

// Upper and lower case don't matter in scheme and host, and 443 is the port that https implies. In
// the last of the other addresses, the part before the @ is a user name, and the host is what
// follows.
TEST(Urls, OnlySchemeHostAndPortMakeAnOrigin) {
    const std::string home = "https://api.example.org/v1/";
    EXPECT_TRUE(Url::HaveSameOrigin(home, "HTTPS://API.example.org:443/files/1.png?x"));
    for (const char* other : {"http://api.example.org/v1/", "https://api.example.org:444/", "",
                              "https://api.example.org.evil.net/", "https://api.example.org@evil.net/"})
        EXPECT_FALSE(Url::HaveSameOrigin(home, other)) << other;
    // Two addresses without an origin don't match, even if they are equal.
    EXPECT_FALSE(Url::HaveSameOrigin("", ""));
}

}  // namespace
