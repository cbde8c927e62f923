#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Json.h"

// The web services that the game talks to, played by the test on a free port of the loopback address.
// Requests really go through a socket, but are answered on the test's own thread, and only while it calls
// Settle or Serve. Until then the game waits, so routes need no locks.
//
// Each area of the services is a class of its own, which adds its routes when it is made:
//
//     struct ItemRoutes { explicit ItemRoutes(WebService& service); ... };
//     service.Area<ItemRoutes>()
class WebService {
  public:
    // The paths of the addresses in WebAddresses.
    static constexpr const char* Api = "/v1/";
    static constexpr const char* Content = "/content/";
    static constexpr const char* GallerySite = "/gallery/";
    static constexpr const char* Stream = "/stream/v1/";

    struct Account {
        std::string id, name, token;
        engine::Json ToJson() const;  // as replies have it in "ownedBy"
    };

    struct File {
        std::string filename, contentType;
        engine::Bytes bytes;
    };

    struct Request {
        std::string method;
        std::string target;                        // path and query as they were sent
        std::optional<std::string> authorization;  // the header
        std::string contentType, body;             // no body for a multipart form
        // Decoded; of a name that is repeated, the last value.
        std::map<std::string, std::string> query, fields;
        std::map<std::string, File> files;
        std::vector<std::string> parameters;  // what stood in place of each "{}" of the route, decoded
        const Account* user = nullptr;        // the account whose token was sent

        std::string Line() const { return method + " " + target; }  // "GET /v1/item/7/read?x=1"
        std::string Query(const std::string& name, const std::string& otherwise = {}) const;
        std::string Field(const std::string& name, const std::string& otherwise = {}) const;
    };

    struct Reply {
        int status = 200;
        std::string body{};
        std::string location{};  // of a redirect
        bool isCut = false;      // the connection breaks in the middle of the body

        static Reply Of(const engine::Json& json) { return {200, json.ToText()}; }
        static Reply Of(const engine::Bytes& bytes) { return {200, {bytes.begin(), bytes.end()}}; }
    };
    using Handler = std::function<Reply(const Request&)>;

    enum class Role { Home, Foreign };  // the game's own addresses lead to the service whose role is Home
    explicit WebService(Role role = Role::Home);
    ~WebService();

    std::string Address(const std::string& path) const;  // "http://127.0.0.1:port" and the path

    // Adds a handler: Route("GET /v1/item/{}/read", ...). If two fit a request,
    // the later one answers; if none does, the reply is 404. Below Api, a
    // request without an account's token gets 401, unless the route is public.
    void Route(const std::string& pattern, Handler handler);
    void PublicRoute(const std::string& pattern, Handler handler);
    template <class Routes>
    Routes& GetRoutes() {
        std::shared_ptr<void>& area = m_Areas[typeid(Routes)];
        if (!area) area = std::make_shared<Routes>(*this);
        return *static_cast<Routes*>(area.get());
    }
    // The page of the list that the request asks for with "page" and "per_page".
    // Replies with "data", "links" and "meta".
    static Reply Page(const Request& request, const std::vector<engine::Json>& all, int perPage = 15);

    // Store and StoreAt make a file that anyone may GET, and return its address.
    std::string Store(engine::Bytes bytes);
    std::string StoreAt(const std::string& path, std::string_view content);  // "/content/manifests/x.json"

    const Account& AccountOf(const std::string& name);   // made at the first call, with the ids "u1", "u2"...
    const Account& AddAccount(const std::string& name);  // a new one, even if the name is taken
    const Account* FindAccount(const std::string& id) const;
    // Gives the game a new client that is signed in with this account, and settles.
    // The game need not have booted.
    const Account& SignIn(const std::string& name);
    const Account& SignIn(const Account& account);
    void SignOut();  // gives the game a client that can't sign in, as in the shipped edition

    // Mishaps for all requests whose Line() contains this text,
    // such as "POST" or "item/7/". An empty text means all.
    void AnswerNext(const std::string& text, Reply reply, int times = 1);
    void Hold(const std::string& text);       // leaves them unanswered
    void Release(const std::string& text);    // answers them, and ends each Hold whose text contains this one
    std::function<void(Reply&)> changeReply;  // may change each reply that comes from a route
    void EndMishaps();                        // ends all of these, and answers what was held
    // Replies that must do no harm: empty, cut, no JSON, wrongly typed, deeply nested, huge, and an error.
    static std::vector<Reply> Garbage();

    // Runs frames and answers requests until the game asks nothing more, apart from what is held. Skips the
    // pauses between commands.
    void Settle();
    // The same, but stops as soon as the condition holds. Returns false if it still doesn't when the game
    // asks nothing more.
    [[nodiscard]] bool SettleUntil(const std::function<bool()>& condition);
    void Serve();            // answers what has arrived, without a frame; for a game in another process
    static void ServeAll();  // waits for all requests to all services, and answers them

    const std::deque<Request>& Requests() const { return m_Requests; }  // in the order of their arrival
    std::vector<std::string> TakeLines();  // the Line() of each request since the last call
    int Count(const std::string& text) const;
    const Request& Last(const std::string& text) const;  // fails the test when there is none

  private:
    struct State;

    Reply Answer(Request& request);

    std::unique_ptr<State> m_State;
    std::deque<Request> m_Requests;
    std::map<std::type_index, std::shared_ptr<void>> m_Areas;
};
