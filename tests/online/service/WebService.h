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

// All of the game's services, on a free port of the loopback address. Requests really cross a socket, but are
// answered on the test's own thread, and only while it calls Settle or Serve: routes need no locks, and until
// then the game waits.
//
// An area of the service is a class of its own, which adds its routes when it is made:
//
//     struct ItemRoutes { explicit ItemRoutes(WebService& service); ... };
//     service.Area<ItemRoutes>()
class WebService {
  public:
    // The paths of WebAddresses.
    static constexpr const char* Api = "/v1/";
    static constexpr const char* Content = "/content/";
    static constexpr const char* GallerySite = "/gallery/";
    static constexpr const char* Stream = "/stream/v1/";

    struct Account {
        std::string id, name, token;
        engine::Json ToJson() const;  // as "ownedBy" has it
    };

    struct File {
        std::string filename, contentType;
        engine::Bytes bytes;
    };

    struct Request {
        std::string method;
        std::string target;                                // path and query as they were sent
        std::optional<std::string> authorization;          // the header
        std::string contentType, body;                     // no body for a multipart form
        std::map<std::string, std::string> query, fields;  // decoded; of a repeated name, the last
        std::map<std::string, File> files;
        std::vector<std::string> parameters;  // what stood for each "{}" of the route, decoded
        const Account* user = nullptr;        // whose token it bears

        std::string Line() const { return method + " " + target; }  // "GET /v1/item/7/read?x=1"
        std::string Query(const std::string& name, const std::string& otherwise = {}) const;
        std::string Field(const std::string& name, const std::string& otherwise = {}) const;
    };

    struct Reply {
        int status = 200;
        std::string body{};
        std::string location{};  // of a redirect
        bool isCut = false;      // the line breaks in the middle of the body

        static Reply Of(const engine::Json& json) { return {200, json.ToText()}; }
        static Reply Of(const engine::Bytes& bytes) { return {200, {bytes.begin(), bytes.end()}}; }
    };
    using Handler = std::function<Reply(const Request&)>;

    enum class Role { Home, Foreign };  // the game's addresses are pointed at the first kind
    explicit WebService(Role role = Role::Home);
    ~WebService();

    std::string Address(const std::string& path) const;  // "http://127.0.0.1:port" and the path

    // Route("GET /v1/item/{}/read", ...). Of two that fit, the later one answers; without any, 404. Below
    // Api, a request without an account's token gets 401, unless its route is public.
    void Route(const std::string& pattern, Handler handler);
    void PublicRoute(const std::string& pattern, Handler handler);
    template <class Routes>
    Routes& Area() {
        std::shared_ptr<void>& area = m_Areas[typeid(Routes)];
        if (!area) area = std::make_shared<Routes>(*this);
        return *static_cast<Routes*>(area.get());
    }
    // The page of the list that "page" and "per_page" ask for, with "data", "links" and "meta".
    static Reply Page(const Request& request, const std::vector<engine::Json>& all, int perPage = 15);

    // Anyone may GET these. Both give the file's address.
    std::string Store(engine::Bytes bytes);
    std::string StoreAt(const std::string& path, std::string_view content);  // "/content/manifests/x.json"

    const Account& AccountOf(const std::string& name);   // made at the first call, with the ids "u1", "u2"...
    const Account& AddAccount(const std::string& name);  // also under a name that is taken
    const Account* FindAccount(const std::string& id) const;
    // Gives the game a new client with an authentication provider, signs in through that, and settles. The
    // game need not be booted.
    const Account& SignIn(const std::string& name);
    const Account& SignIn(const Account& account);
    void SignOut();  // a new client without a provider, as the game is shipped

    // Mishaps, for requests whose Line() holds the text: "POST", "item/7/", or "" for all.
    void AnswerNext(const std::string& text, Reply reply, int times = 1);  // in place of the route
    void Hold(const std::string& text);                                    // these stay unanswered...
    void Release(const std::string& text);  // ...until this; it ends the holds whose text holds this one, too
    std::function<void(Reply&)> changeReply;  // has its way with all that come from routes
    void EndMishaps();                        // of all these kinds
    // Replies that must harm nothing: empty, cut, no JSON, wrongly typed, deeply nested, huge, an error.
    static std::vector<Reply> Garbage();

    // Runs frames and answers until all that is not held has been answered and nothing more is asked. The
    // pauses between commands are skipped.
    void Settle();
    // The same, but it stops as soon as the condition holds. False when all is quiet and it doesn't.
    [[nodiscard]] bool SettleUntil(const std::function<bool()>& condition);
    void Serve();            // answers what has come, without a frame: for another process
    static void ServeAll();  // the same once all that was asked has come, for every service

    const std::deque<Request>& Requests() const { return m_Requests; }  // in the order of their arrival
    std::vector<std::string> TakeLines();                               // of the requests since the last call
    int Count(const std::string& text) const;
    const Request& Last(const std::string& text) const;  // fails the test when there is none

  private:
    struct State;

    Reply Answer(Request& request);

    std::unique_ptr<State> m_State;
    std::deque<Request> m_Requests;
    std::map<std::type_index, std::shared_ptr<void>> m_Areas;
};
