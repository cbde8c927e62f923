/*
 * Plays web services over loopback and drives the game's client against them on one thread. Serve
 * takes the calls that have arrived, records each in m_Requests, finds the account of its token,
 * and either keeps the call back or passes it to Answer, which looks at mishaps first and at
 * routes second. ServeAll does this for all running services until no request but the held ones is
 * open. SettleUntil alternates ServeAll with frames of the game, so that replies are taken in and
 * new requests go out, until nothing more happens.
 */
#include "tests/online/service/WebService.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <sstream>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Limits.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "online/client/AuthenticationProvider.h"
#include "online/client/TnManager.h"
#include "online/client/WebAddresses.h"
#include "tests/online/service/JsonWith.h"
#include "tests/online/service/LoopbackServer.h"

using engine::Json;

// Behaves like a platform on which the player is signed in already.
class AccountProvider : public AuthenticationProvider {
    FIELDS(AccountProvider)
    std::string m_Token;
    // Reports the token at once, so m_Token has to be set before the call.
    void Authenticate() override { Authenticated(m_Token); }
};
FIELDS_OF_DERIVED(AccountProvider, AuthenticationProvider)

namespace {

// The constructor adds a service and the destructor removes it. ServeAll goes through this list,
// as the game may be waiting for more than one service.
std::vector<WebService*> runningServices;

bool Holds(const std::string& line, const std::string& text) {
    return line.find(text) != std::string::npos;
}

std::vector<std::string> SegmentsOf(const std::string& line) {
    std::vector<std::string> segments;
    // The query goes first, so a slash in it starts no segment. The method is part of the first
    // segment: "GET /v1/item/7/read?x=a/b" gives "GET ", "v1", "item", "7" and "read".
    std::istringstream stream(line.substr(0, line.find('?')));
    for (std::string segment; std::getline(stream, segment, '/');) segments.push_back(segment);
    return segments;
}

// Returns what stands in place of each "{}" of the pattern, or null if the line doesn't fit. A "{}" may have
// an ending behind it: "{}.json".
std::optional<std::vector<std::string>> MatchRoute(const std::string& pattern, const std::string& line) {
    const std::vector<std::string> wanted = SegmentsOf(pattern), sent = SegmentsOf(line);
    if (wanted.size() != sent.size()) return std::nullopt;
    std::vector<std::string> parameters;
    for (size_t i = 0; i < sent.size(); i++) {
        if (wanted[i] == sent[i]) continue;
        if (!wanted[i].starts_with("{}") || !sent[i].ends_with(wanted[i].substr(2))) return std::nullopt;
        // If "{}.json" is wanted and "x.json" was sent, 6 + 2 - 7 leaves one character, "x".
        // Decoding comes after the split, so an encoded slash stays inside its parameter.
        parameters.push_back(
            LoopbackServer::Decode(sent[i].substr(0, sent[i].size() + 2 - wanted[i].size())));
    }
    return parameters;
}

std::string ValueOr(const std::map<std::string, std::string>& values, const std::string& name,
                    const std::string& otherwise) {
    const auto found = values.find(name);
    return found == values.end() ? otherwise : found->second;
}

engine::SceneObject& ReplaceClient() {
    if (TnManager::m_Instance) TnManager::m_Instance->Object().DestroyNow();
    // Without this, the new client could find the token of the account before it.
    engine::DeleteFile(engine::PersistentPath(TnManager::CACHED_TOKEN_FILENAME));
    engine::CreateFolder(engine::PersistentPath(""));
    return engine::SceneObject::Make("TnManager").Add<TnManager>().Object();
}

bool IsCommandWaiting() {
    return TnManager::m_Instance && TnManager::m_Instance->HasCommandToSend();
}

// Lets the time pass that lies between two commands. That needs no frame.
void SkipPauseBetweenCommands() {
    const float scale = engine::Time::Scale();
    const float end = engine::Time::UnscaledNow() + TnManager::COMMAND_PROCESSING_INTERVAL_SECONDS;
    // At scale zero only the unscaled clock moves on, which is the one the pause is measured with
    // here. Scaled time stands still meanwhile.
    engine::Time::SetScale(0.0f);
    while (engine::Time::UnscaledNow() < end) engine::Time::BeginFrame(0.1);
    engine::Time::SetScale(scale);
}

}  // namespace

struct WebService::State {
    struct ServiceRoute {
        std::string pattern;
        Handler handler;
        bool isPublic;
    };
    struct Mishap {
        std::string text;
        Reply reply;
        int times;
    };
    struct Held {
        // An index into m_Requests. That list only grows at its end, so the index stays right.
        size_t request;
        std::function<void(const Reply&)> answer;
    };

    LoopbackServer server;
    std::vector<Held> held;  // destroyed before the server, which waits for them
    std::vector<std::string> holds;
    std::vector<ServiceRoute> routes;
    std::vector<Mishap> mishaps;
    // A deque, as Request::user and callers point to accounts, and adding one at the end leaves
    // those pointers valid.
    std::deque<Account> accounts;
    int storedFiles = 0;
    size_t takenLines = 0;
};

Json WebService::Account::ToJson() const {
    return JsonWith({{"id", id}, {"display_name", name}});
}

std::string WebService::Request::Query(const std::string& name, const std::string& otherwise) const {
    return ValueOr(query, name, otherwise);
}

std::string WebService::Request::Field(const std::string& name, const std::string& otherwise) const {
    return ValueOr(fields, name, otherwise);
}

WebService::WebService(Role role) : m_State(std::make_unique<State>()) {
    runningServices.push_back(this);
    // A foreign service still gets its port and its place in the list, but leaves the game's
    // addresses alone and has no routes yet.
    if (role == Role::Foreign) return;
    WebAddresses& addresses = WebAddresses::Get();
    addresses.m_Service = Address(Api);
    addresses.m_ContentEndpoint = Address(Content);
    addresses.m_GallerySite = Address(GallerySite);
    addresses.m_StreamService = Address(Stream);
    Route("GET /v1/user/me/game/bootstrap/v3",
          [](const Request& request) { return Reply::Of(request.user->ToJson()); });
}

WebService::~WebService() {
    std::erase(runningServices, this);
    engine::Http::CancelAll();  // or the server would wait for requests that were only half sent
}

std::string WebService::Address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(m_State->server.Port()) + path;
}

void WebService::Route(const std::string& pattern, Handler handler) {
    // The space ties Api to the start of the path. "POST /v1/item/create" holds " /v1/" and needs
    // an account; "GET /stream/v1/x" holds only "/v1/" and is public.
    m_State->routes.push_back({pattern, std::move(handler), !Holds(pattern, std::string(" ") + Api)});
}

void WebService::PublicRoute(const std::string& pattern, Handler handler) {
    m_State->routes.push_back({pattern, std::move(handler), true});
}

WebService::Reply WebService::Page(const Request& request, const std::vector<Json>& all, int perPage) {
    const int page = std::max(1, std::stoi(request.Query("page", "1")));
    perPage = std::max(1, std::stoi(request.Query("per_page", std::to_string(perPage))));
    const int total = static_cast<int>(all.size());
    // With 20 entries, page 2 and 15 per page, first is 15 and end is 20, so "from" is 16, "to" is
    // 20 and "last_page" is 34 / 15 = 2. On page 3 first is 30, the loop doesn't run and "data"
    // stays empty.
    const int first = (page - 1) * perPage, end = std::min(first + perPage, total);

    Json data = Json::NewArray();
    for (int i = first; i < end; i++) data.Add(all[i]);
    const Json meta = JsonWith({{"current_page", page},
                                {"from", first + 1},
                                {"last_page", std::max(1, (total + perPage - 1) / perPage)},
                                {"per_page", perPage},
                                {"to", end},
                                {"total", total}});
    return Reply::Of(JsonWith({{"data", data}, {"links", Json::NewObject()}, {"meta", meta}}));
}

std::string WebService::Store(engine::Bytes bytes) {
    return StoreAt("/files/" + std::to_string(++m_State->storedFiles), Reply::Of(bytes).body);
}

std::string WebService::StoreAt(const std::string& path, std::string_view content) {
    // The handler owns a copy of the content, so the caller's view may end. A second call with the
    // same path hides the first file, as later routes win.
    PublicRoute("GET " + path, [reply = Reply{200, std::string(content)}](const Request&) { return reply; });
    return Address(path);
}

const WebService::Account& WebService::AccountOf(const std::string& name) {
    const auto found = std::ranges::find(m_State->accounts, name, &Account::name);
    return found != m_State->accounts.end() ? *found : AddAccount(name);
}

const WebService::Account& WebService::AddAccount(const std::string& name) {
    const std::string id = "u" + std::to_string(m_State->accounts.size() + 1);
    return m_State->accounts.emplace_back(Account{id, name, "secret-" + id + "-token"});
}

const WebService::Account* WebService::FindAccount(const std::string& id) const {
    const auto found = std::ranges::find(m_State->accounts, id, &Account::id);
    return found != m_State->accounts.end() ? &*found : nullptr;
}

const WebService::Account& WebService::SignIn(const std::string& name) {
    return SignIn(AccountOf(name));
}

const WebService::Account& WebService::SignIn(const Account& account) {
    auto& provider = ReplaceClient().Add<AccountProvider>();
    // The token must be there before Authenticate reports it. Settle then answers what the client
    // asks for as a result.
    provider.m_Token = account.token;
    provider.Authenticate();
    Settle();
    return account;
}

void WebService::SignOut() {
    ReplaceClient();
}

void WebService::AnswerNext(const std::string& text, Reply reply, int times) {
    m_State->mishaps.push_back({text, std::move(reply), times});
}

void WebService::Hold(const std::string& text) {
    m_State->holds.push_back(text);
}

void WebService::Release(const std::string& text) {
    // The two tests differ: a hold ends if its own text contains the given one, while a request is
    // answered if its line does. So Release("item/7") ends Hold("item/7/read") but not
    // Hold("read"), though it answers a held "GET /v1/item/7/read" in either case.
    std::erase_if(m_State->holds, [&](const std::string& hold) { return Holds(hold, text); });
    // The list is taken out first, so that the loop can put back what stays held. Answer runs now,
    // with the routes and mishaps of this moment and not those of the arrival.
    for (State::Held& held : std::exchange(m_State->held, {})) {
        if (Holds(m_Requests[held.request].Line(), text))
            held.answer(Answer(m_Requests[held.request]));
        else
            m_State->held.push_back(std::move(held));
    }
}

void WebService::EndMishaps() {
    // Both are cleared before Release, so that the held requests get the plain replies of their
    // routes.
    changeReply = {};
    m_State->mishaps.clear();
    Release("");
}

std::vector<WebService::Reply> WebService::Garbage() {
    const std::string wronglyTyped =
        R"({"id":[],"title":7,"payload":"file:///etc/passwd","tags":3,"ownedBy":"x","items":{},"any":[1e38],)"
        R"("data":[1,null,[],{"id":"../x","payload":"file:///etc/passwd","preview":{"payload":"file:///x"}}],)"
        R"("meta":{"per_page":"x","total":1e30}})";
    // The second reply is good JSON on a connection that breaks; the third arrives whole, but its
    // JSON ends inside a key. The commas are one more than Limits::jsonReplyValues.
    return {{200, ""},
            {200, R"({"data":[{"id":"1"},{"id":"2"}]})", "", true},
            {200, R"({"data":[{"id":"1"},{"i)"},
            {200, "<html>\xff\xfe</html>"},
            {200, wronglyTyped},
            {200, std::string(5000, '[')},
            {200, std::string(engine::Limits::jsonReplyValues + 1, ',')},
            {500, "Server Error"}};
}

WebService::Reply WebService::Answer(Request& request) {
    const std::string line = request.Line();
    // The oldest mishap that fits and isn't used up wins, so several for one text take effect in
    // the order in which they were added.
    for (State::Mishap& mishap : m_State->mishaps) {
        if (mishap.times == 0 || !Holds(line, mishap.text)) continue;
        mishap.times--;
        return mishap.reply;
    }
    for (size_t i = m_State->routes.size(); i-- > 0;) {
        const auto parameters = MatchRoute(m_State->routes[i].pattern, line);
        if (!parameters) continue;
        // The newest route that fits decides alone: after a 401 no older one is tried. Neither
        // this reply nor a mishap passes through changeReply.
        if (!m_State->routes[i].isPublic && !request.user) return {401, R"({"message":"Unauthenticated."})"};
        request.parameters = *parameters;
        const Handler handler = m_State->routes[i].handler;  // a copy, as the handler may add routes
        Reply reply = handler(request);
        if (changeReply) changeReply(reply);
        return reply;
    }
    return {404};
}

void WebService::Serve() {
    for (LoopbackServer::Call& call : m_State->server.TakeCalls()) {
        // Recorded before it is answered, so Count and Last see held requests too. The reference
        // stays valid, as a deque doesn't move its elements when it grows at the end.
        Request& request = m_Requests.emplace_back(std::move(call.request));
        for (const Account& account : m_State->accounts)
            if (request.authorization == "Bearer " + account.token) request.user = &account;
        const auto holdsIt = [&](const std::string& hold) { return Holds(request.Line(), hold); };
        if (std::ranges::any_of(m_State->holds, holdsIt))
            m_State->held.push_back({m_Requests.size() - 1, std::move(call.answer)});
        else
            call.answer(Answer(request));
    }
}

// Answers requests until only those are left that are held.
void WebService::ServeAll() {
    constexpr double PatienceSeconds = 120.0;
    for (const double start = engine::Time::SinceStart();; engine::Http::Wait(0.001f)) {
        // Read before Serve, so a request that is answered in this turn still counts, and another
        // turn checks that it has ended. Each held request strikes out one URL, not all equal
        // ones: if two ask for the same address and one is held, the wait goes on for the other.
        std::vector<std::string> urls = engine::Http::RunningUrls();
        for (WebService* service : runningServices) {
            service->Serve();
            for (const State::Held& held : service->m_State->held) {
                const auto url =
                    std::ranges::find(urls, service->Address(service->m_Requests[held.request].target));
                if (url != urls.end()) urls.erase(url);
            }
        }
        if (urls.empty()) return;
        if (engine::Time::SinceStart() - start > PatienceSeconds)
            throw std::runtime_error("No answer has come from " + urls.front());
    }
}

void WebService::Settle() {
    static_cast<void>(SettleUntil([] { return false; }));
}

bool WebService::SettleUntil(const std::function<bool()>& condition) {
    constexpr int QuietFrames = 3, MaxFrames = 2000;
    for (int frame = 0, quiet = 0; frame < MaxFrames; frame++) {
        if (condition()) return true;
        ServeAll();
        // More pending than running requests means that replies have come which the game hasn't
        // taken in yet.
        const bool hasReplies = engine::Http::CountPending() > std::ssize(engine::Http::RunningUrls());
        const bool wasWaiting = IsCommandWaiting();
        // A reply may lead to the next request a few frames later, so one quiet frame proves
        // little. Three of them run, and the fourth quiet turn ends the loop.
        quiet = hasReplies || wasWaiting ? 0 : quiet + 1;
        if (quiet > QuietFrames) return condition();
        engine::Driver::RunFrames();
        // The command was there before the frame and one is there after it, so the pause may be
        // what keeps it back.
        if (wasWaiting && IsCommandWaiting()) SkipPauseBetweenCommands();
    }
    ADD_FAILURE() << "The game never stops asking";
    return false;
}

std::vector<std::string> WebService::TakeLines() {
    // The position is kept between calls. Count and Last ignore it and search from the first
    // request on.
    std::vector<std::string> lines;
    while (m_State->takenLines < m_Requests.size()) lines.push_back(m_Requests[m_State->takenLines++].Line());
    return lines;
}

int WebService::Count(const std::string& text) const {
    const auto fits = [&](const Request& request) { return Holds(request.Line(), text); };
    return static_cast<int>(std::ranges::count_if(m_Requests, fits));
}

const WebService::Request& WebService::Last(const std::string& text) const {
    for (size_t i = m_Requests.size(); i-- > 0;)
        if (Holds(m_Requests[i].Line(), text)) return m_Requests[i];
    throw std::runtime_error("No request held '" + text + "'");
}
