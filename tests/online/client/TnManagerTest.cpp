/*
 * Drives TnManager against a WebService in the same process and checks what was sent, what each
 * command was answered, and which sign-in state and token file remain. Commands go through
 * Enqueue, whose handlers note every outcome in `answers`, while the service keeps the requests it
 * received. Time advances when a test runs frames or settles the service, so pauses of many
 * seconds can be measured. The first tests cover the queue and its failures, the later ones the
 * token and the repeated question who has signed in.
 */
#include "online/client/TnManager.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "online/client/AuthenticationProvider.h"
#include "online/client/ResponseData.h"
#include "online/client/WebAddresses.h"
#include "online/workshop/Workshop.h"
#include "tests/online/service/WebService.h"

namespace {

using Action = Command::Action;
using Texts = std::vector<std::string>;
namespace Driver = engine::Driver;

// TnManager, which sends the game's commands to the service. `answers` notes how each was answered.
class WebClient : public testing::Test {
  protected:
    // Each test begins signed out and chooses its own account or token. The route sends the
    // requested id back, so an answer shows which command it belongs to.
    void SetUp() override {
        service.SignOut();
        service.Route("GET /v1/item/{}/read", [](const WebService::Request& request) {
            return WebService::Reply{200, R"({"id":")" + request.parameters[0] + R"("})"};
        });
    }

    // Notes the outcome as code and result, such as "200 item 7", "200 no record" if the response
    // holds no Item, or "404 failed". Handlers are added before the command is handed over, and
    // they run after any that the test added itself.
    void Enqueue(Command command) {
        command.OnCommandFinished.Add([this](const Command&, const Command::Response& response, long code) {
            const auto item = response.As<ResponseData::Item>();
            answers.push_back(std::to_string(code) + " " + (item ? "item " + item->id : "no record"));
        });
        command.OnCommandFailed.Add([this](const Command&, const Command::Response&, long code) {
            answers.push_back(std::to_string(code) + " failed");
        });
        TnManager::m_Instance->EnqueueCommand(std::move(command));
    }
    void Read(const std::string& id) { Enqueue(Command(Action::ItemRead, id)); }

    static std::string Log() {
        std::string text;
        for (const engine::LogLine& line : engine::TakeLog()) text += line.text + "\n";
        return text;
    }
    // Is a function of two arguments so that EXPECT_PRED2 can call it and print both texts when it
    // fails.
    static bool Has(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }
    static std::string TokenPath() { return engine::PersistentPath("tn.token"); }

    WebService service;
    Texts answers;
};

TEST_F(WebClient, CommandsGoOneAtATimeAndWellApart) {
    service.SignIn("Ada");
    service.TakeLines();
    // The service keeps back its answer to "slow", which leaves that command in flight while ".."
    // waits behind it.
    service.Hold("slow");
    for (const char* id : {"a/b", "slow", ".."}) Read(id);
    ASSERT_TRUE(service.SettleUntil([&] { return !answers.empty(); }));
    // At least 3.1 s lie between two commands.
    Driver::RunSeconds(3.0);
    EXPECT_TRUE(TnManager::m_Instance->HasCommandToSend());
    // Now 3.15 s have passed since the first answer, so the pause of 3.1 s is over and "slow" goes
    // out.
    Driver::RunSeconds(0.15);
    // There is nothing to send although ".." is still queued, because the command in flight has no
    // answer yet. The 10 s that follow don't change that.
    EXPECT_FALSE(TnManager::m_Instance->HasCommandToSend());
    Driver::RunSeconds(10.0);
    service.Settle();
    EXPECT_EQ(service.TakeLines(), (Texts{"GET /v1/item/a%2Fb/read", "GET /v1/item/slow/read"}));

    service.Release("slow");
    // The pause counts from the sending of the last command and not from its answer. It ran out
    // long ago, so ".." follows within a second.
    const float released = engine::Time::UnscaledNow();
    service.Settle();
    EXPECT_LT(engine::Time::UnscaledNow() - released, 1.0f);
    // The dots are escaped as well, or the id would read as a step to the parent folder in the
    // path.
    EXPECT_EQ(service.TakeLines(), Texts{"GET /v1/item/%2E%2E/read"});
    EXPECT_EQ(answers, (Texts{"200 item a/b", "200 item slow", "200 item .."}));

    TnManager::m_Instance->DumpEndpointCounters();
    // Calls are counted by route with {0} in place of the id, so three different ids make one line
    // with the count 3.
    EXPECT_PRED2(Has, Log(), "*** ENDPOINT COUNTERS ***\n3 : item/{0}/read\nTotal endpoint calls: 3\n");
}

TEST_F(WebClient, EveryCommandGetsOneAnswerWhateverComesBack) {
    const std::string token = service.SignIn("Ada").token;
    std::vector<WebService::Reply> replies = WebService::Garbage();
    replies.push_back({404});
    // A reason from the service may contain a line break and the token. The log must show it as
    // one line with the token masked.
    replies.push_back({403, "Refused:\nBearer " + token});
    replies.push_back({200, R"({"id":"echo","token":")" + token + R"("})"});
    for (const WebService::Reply& reply : replies) {
        // Answers and commands are both queued, and commands go one at a time, so the n-th reply
        // meets the n-th read.
        service.AnswerNext("item/", reply);
        Read("7");
    }
    // The reply has an id, yet the answer below is "200 no record": this action doesn't make an
    // Item of what comes back.
    service.AnswerNext("DELETE /v1/item/7/delete", {200, R"({"id":"7"})"});
    Enqueue(Command(Action::WorkshopDeleteItem, "7"));
    Enqueue(Command(Action::ItemDelete, "7"));  // the service has no such route
    service.Settle();
    // Is cleared only after the commands above have been settled, since they still need the
    // address. The read that follows fails with code 0, as the one without a route does.
    WebAddresses::Get().m_Service.clear();  // an edition without a service
    Read("7");
    service.Settle();

    // The first eight answer WebService::Garbage.
    EXPECT_EQ(answers, (Texts{"200 no record", "0 failed", "200 item ", "200 item ", "200 item 0",
                              "200 failed", "200 failed", "500 failed", "404 failed", "403 failed",
                              "200 item echo", "200 no record", "0 failed", "0 failed"}));
    const std::string log = Log();
    EXPECT_PRED2(Has, log, "FAILURE CODE: 404 REASON: UNKNOWN\n");
    EXPECT_PRED2(Has, log, "FAILURE CODE: 403 REASON: Refused: Bearer ***\n");
    EXPECT_FALSE(Has(log, token));
}

TEST_F(WebClient, ForcedOfflineFailsEverythingOnceAFrame) {
    service.SignIn("Ada");
    Read("sent");
    // Sends the first command, so that it is already under way when the client is forced offline.
    // Its reply arrives with code 200 and still counts as failed.
    Driver::RunFrames();
    TnManager::m_ForceOffline = true;
    EXPECT_TRUE(GameManager::IsOffline());
    service.Settle();
    EXPECT_EQ(answers, Texts{"200 failed"});

    // Its failure handler queues another read. If commands queued by a handler were failed in the
    // same pass, a handler that always tries again would keep the frame from ending.
    Command stubborn(Action::ItemRead, "7");
    stubborn.OnCommandFailed.Add([&](auto&&...) { Read("again"); });
    Enqueue(stubborn);
    // Enqueue itself doesn't call the handlers. The failure comes with the next frame, and the
    // read it queues fails only after that.
    EXPECT_EQ(answers.size(), 1u);
    Driver::RunFrames();
    EXPECT_EQ(answers.size(), 2u);
    service.Settle();
    // 418 is TnManager::FORCED_OFFLINE_CODE.
    EXPECT_EQ(answers, (Texts{"200 failed", "418 failed", "418 failed"}));
    EXPECT_EQ(service.Count("item/"), 1);
}

TEST_F(WebClient, WithoutAProviderTheStoredTokenIsLeftAlone) {
    // The stored token is a valid one, so only the absence of a provider can be why it isn't sent.
    ASSERT_TRUE(engine::WriteTextFile(TokenPath(), service.AccountOf("Ada").token));
    Read("7");
    service.Settle();
    EXPECT_EQ(TnManager::m_Instance->m_State, TnManager::State::None);
    // The client has no token to send; the server cuts off the space.
    EXPECT_EQ(service.Last("item/").authorization, "Bearer");
    EXPECT_EQ(answers, Texts{"401 failed"});
    EXPECT_TRUE(engine::FileExists(TokenPath()));
}

TEST_F(WebClient, ADamagedTokenAsksForANewSignIn) {
    // The length 6 is given because the text would otherwise end at its zero byte. The other two
    // tokens are nothing but white space, and 9000 characters long.
    for (const std::string& token : {std::string("to\0ken", 6), std::string(" \n"), std::string(9000, 'x')}) {
        service.SignOut();
        engine::SceneObject::Make("Provider", &TnManager::m_Instance->Object()).Add<AuthenticationProvider>();
        ASSERT_TRUE(engine::WriteTextFile(TokenPath(), token));
        // The token is read when frames run, so the provider and the file must both be in place
        // before.
        Driver::RunFrames();
        EXPECT_EQ(TnManager::m_Instance->m_State, TnManager::State::NeedsAuthentication) << token.size();
    }
}

TEST_F(WebClient, AStaleTokenIsDroppedOnceAndANewOneKeptPrivate) {
    TnManager& client = *TnManager::m_Instance;
    auto& provider = engine::SceneObject::Make("Provider", &client.Object()).Add<AuthenticationProvider>();
    ASSERT_TRUE(engine::WriteTextFile(TokenPath(), "stale"));
    service.Settle();
    EXPECT_EQ(service.Last("bootstrap").authorization, "Bearer stale");
    EXPECT_EQ(client.m_State, TnManager::State::NeedsAuthentication);
    EXPECT_FALSE(engine::FileExists(TokenPath()));

    // The service refuses this token too, but it came from a fresh sign-in. It is kept in its file
    // and the client stays online, where the stale one was deleted. Otherwise refusal and sign-in
    // could follow each other without end.
    provider.Authenticated("refused, too");
    service.Settle();
    EXPECT_EQ(service.Count("bootstrap"), 2);
    EXPECT_FALSE(GameManager::IsOffline());
    EXPECT_EQ(engine::ReadTextFile(TokenPath()), "refused, too");
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(TokenPath()).permissions(), perms::owner_read | perms::owner_write);

    // A sign-in that fails takes the client offline and removes the token from memory and from
    // disk.
    provider.AuthenticatedFail(503);
    EXPECT_TRUE(GameManager::IsOffline());
    EXPECT_EQ(TnManager::Token(), "");
    EXPECT_FALSE(engine::FileExists(TokenPath()));

    // The folder for the token's file is gone. The token still works.
    engine::DeleteFolder(engine::PersistentPath(""));
    provider.Authenticated("unstored");
    EXPECT_EQ(TnManager::Token(), "unstored");
    EXPECT_PRED2(Has, Log(), "Tn: Exception No such file or directory trying to write token to");
}

TEST_F(WebClient, AsksWhoHasSignedInUntilItKnowsLessAndLessOften) {
    const WebService::Account& ada = service.AccountOf("Ada");
    // The three bad answers are set before SignIn, because signing in leads to the first request.
    // A page of HTML with code 200 counts as a failure just like 503.
    service.AnswerNext("bootstrap", {200, "<html>Sign in to this network</html>"});
    service.AnswerNext("bootstrap", {503}, 2);
    service.SignIn(ada);
    std::vector<double> pauses;
    // Each round measures the time until the next request. The bound of 4 pauses, and of 100 steps
    // of one second within each, ends the test if the client never learns the name.
    while (Workshop::GetLocalPlayerId().empty() && pauses.size() < 4) {
        const int asked = service.Count("bootstrap");
        const double since = engine::Time::UnscaledNow();
        for (int second = 0; service.Count("bootstrap") == asked && second < 100; second++) {
            Driver::RunFrames(10, 0.1);
            service.Settle();
        }
        pauses.push_back(engine::Time::UnscaledNow() - since);
    }
    EXPECT_EQ(Workshop::GetLocalPlayerDisplayName(), "Ada");
    ASSERT_EQ(pauses.size(), 3u);
    // Each pause was twice as long as the one before.
    // They began a few frames before the measurement, with the answer.
    EXPECT_GT(pauses[0], 9.5);
    EXPECT_GT(pauses[1], 19.5);
    EXPECT_GT(pauses[2], 39.5);
}

TEST_F(WebClient, AsksWhoHasSignedInAsSoonAsTheServiceIsBack) {
    for (const WebService::Reply& outage : {WebService::Reply{.isCut = true}, {502}}) {
        service.AnswerNext("/v1/", outage, 1000);
        service.SignIn("Ada");
        // After 100 s, pauses of about 10, 20 and 40 s have passed and the fourth is running, so
        // no request is due by itself soon.
        for (int second = 0; second < 100; second++) {
            Driver::RunFrames(10, 0.1);
            service.Settle();
        }
        service.EndMishaps();
        const int asked = service.Count("bootstrap");
        // An answered command shows that the service is back, and the client asks at once, exactly
        // one time, without waiting for the pause to end.
        Read("7");
        service.Settle();
        EXPECT_EQ(service.Count("bootstrap"), asked + 1) << outage.status;
    }
    EXPECT_EQ(Workshop::GetLocalPlayerDisplayName(), "Ada");

    // A service that answers everything else isn't asked more often than one that is away.
    service.AnswerNext("bootstrap", {503}, 1000);
    service.SignIn("Ada");
    const int asked = service.Count("bootstrap");
    // A hundred reads 3.1 s apart take about 310 s. Pauses that double from 10 s end after about
    // 10, 30, 70, 150 and 310 s, which makes five requests, and not one for each answered read.
    for (int i = 0; i < 100; i++) Read("7");
    service.Settle();
    EXPECT_LE(service.Count("bootstrap") - asked, 6);
}

}  // namespace
