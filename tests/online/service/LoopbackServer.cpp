/*
 * Receives HTTP requests on the loopback address and lets another thread answer them. A request's
 * own thread converts it, queues it as a Call with a promise, and waits; TakeCalls hands over the
 * queue, and calling `answer` fulfils the promise, so that the waiting thread can write the reply.
 * The queue and the closing flag are shared between threads and guarded by the mutex in State. A
 * call that is destroyed unanswered breaks its promise, which ends the wait with 503; the
 * destructor relies on this to finish.
 */
#include "tests/online/service/LoopbackServer.h"

#include <httplib.h>

#include <future>
#include <mutex>
#include <sstream>
#include <thread>

namespace {

// Each request has a thread of its own. A held request keeps its thread, so any pool could run out of them.
class ThreadForEach : public httplib::TaskQueue {
    // Newer versions of the library expect a bool: whether the task was accepted.
    using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));

    Taken enqueue(std::function<void()> task) override {
        // A finished task keeps its thread's stack until its future is gone. In hours of play, these would
        // use up all memory.
        std::erase_if(m_Tasks, [](const std::future<void>& each) {
            // Waiting for zero seconds only asks for the state, and erasing a future that is ready
            // does not block.
            return each.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        m_Tasks.push_back(std::async(std::launch::async, std::move(task)));
        // This compiles for both signatures, as a cast to void may be returned from a void
        // function.
        return Taken(true);
    }
    // The destructor of a future from std::async waits for its task, so this returns only when all
    // requests are done.
    void shutdown() override { m_Tasks.clear(); }
    std::vector<std::future<void>> m_Tasks;
};

std::map<std::string, std::string> ReadPairs(const std::string& text) {
    std::map<std::string, std::string> pairs;
    std::istringstream stream(text);
    for (std::string pair; std::getline(stream, pair, '&');) {
        // Splits before decoding, so an encoded "&" or "=" stays part of its text. Without a sign
        // the whole pair is the name: "a=1&b" gives "1" for a and an empty value for b.
        const size_t sign = std::min(pair.find('='), pair.size());
        const std::string value = sign < pair.size() ? pair.substr(sign + 1) : "";
        pairs[LoopbackServer::Decode(pair.substr(0, sign))] = LoopbackServer::Decode(value);
    }
    return pairs;
}

WebService::Request ReadRequest(const httplib::Request& sent) {
    WebService::Request request;
    request.method = sent.method;
    request.target = sent.target;
    if (sent.has_header("Authorization")) request.authorization = sent.get_header_value("Authorization");
    request.contentType = sent.get_header_value("Content-Type");
    request.body = sent.body;
    if (const size_t mark = sent.target.find('?'); mark != std::string::npos)
        request.query = ReadPairs(sent.target.substr(mark + 1));
    if (request.contentType == "application/x-www-form-urlencoded") request.fields = ReadPairs(sent.body);
    for (const auto& [name, part] : sent.files) {
        // A part of a multipart form without a file name is a plain field.
        if (part.filename.empty())
            request.fields[name] = part.content;
        else
            request.files[name] = {
                part.filename, part.content_type, {part.content.begin(), part.content.end()}};
    }
    return request;
}

void WriteReply(const WebService::Reply& reply, httplib::Response& response) {
    constexpr const char* ContentType = "application/octet-stream";
    response.status = reply.status;
    if (!reply.location.empty()) response.set_header("Location", reply.location);
    if (!reply.isCut) return response.set_content(reply.body, ContentType);
    // Announces the whole body, but breaks off after half of it.
    response.set_content_provider(reply.body.size() + 1, ContentType,
                                  [body = reply.body](size_t, size_t, httplib::DataSink& sink) {
                                      // For a body of 10 bytes, 11 are announced and 5 sent. The
                                      // extra byte makes even an empty body incomplete, and
                                      // returning false makes the library give up the connection.
                                      // The body is a copy, as the library calls this after
                                      // WriteReply has returned.
                                      sink.write(body.data(), body.size() / 2);
                                      return false;
                                  });
}

}  // namespace

struct LoopbackServer::State {
    httplib::Server server;
    int port = 0;
    std::thread listener;
    std::mutex mutex;
    std::vector<Call> calls;
    bool isClosing = false;

    std::future<WebService::Reply> HandOver(const httplib::Request& sent) {
        // Shared, because std::function needs a callable that can be copied, and a promise cannot
        // be.
        const auto promise = std::make_shared<std::promise<WebService::Reply>>();
        std::future<WebService::Reply> reply = promise->get_future();
        const std::lock_guard lock(mutex);
        // While closing, nothing keeps the promise, so it breaks on return. The check shares a
        // lock with the destructor's clearing, so no call can slip in after that and wait forever.
        if (!isClosing)
            calls.push_back({ReadRequest(sent), [promise](const auto& given) { promise->set_value(given); }});
        return reply;
    }

    void Handle(const httplib::Request& sent, httplib::Response& response) {
        try {
            // HandOver has released the mutex by now, so the long wait does not block TakeCalls.
            WriteReply(HandOver(sent).get(), response);
        } catch (const std::future_error&) {
            response.status = 503;
        }
    }
};

LoopbackServer::LoopbackServer() : m_State(std::make_unique<State>()) {
    httplib::Server& server = m_State->server;
    const httplib::Server::Handler handle = std::bind_front(&State::Handle, m_State.get());
    // Takes every path, and leaves it to WebService to tell the routes apart.
    server.Get(".*", handle).Post(".*", handle).Put(".*", handle).Delete(".*", handle);
    server.new_task_queue = [] { return new ThreadForEach; };
    server.set_keep_alive_max_count(1).set_tcp_nodelay(true);
    // In seconds, and far too long, for a machine that is overloaded.
    server.set_keep_alive_timeout(60).set_read_timeout(60).set_write_timeout(60);

    int listening = -1;
    // This callback is how the listening socket's descriptor gets out of the library, for the call
    // of listen below.
    server.set_socket_options([&listening](int socket) { listening = socket; });
    m_State->port = server.bind_to_any_port("127.0.0.1");
    if (m_State->port <= 0) throw std::runtime_error("There is no free port on the loopback address");
    ::listen(listening, SOMAXCONN);  // the library's own backlog is too short for a page of previews
    // The constructor then waits until the server runs, because stop() has no effect on one that
    // does not, and the destructor's join would hang.
    m_State->listener = std::thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
}

LoopbackServer::~LoopbackServer() {
    {
        // Queued calls must go first: their threads wait for answers, and the listener ends only
        // after those threads have.
        const std::lock_guard lock(m_State->mutex);
        m_State->isClosing = true;
        m_State->calls.clear();
    }
    m_State->server.stop();
    m_State->listener.join();
}

int LoopbackServer::Port() const {
    return m_State->port;
}

std::vector<LoopbackServer::Call> LoopbackServer::TakeCalls() {
    const std::lock_guard lock(m_State->mutex);
    return std::exchange(m_State->calls, {});
}

std::string LoopbackServer::Decode(const std::string& percentEncoded) {
    std::string text;
    for (size_t i = 0; i < percentEncoded.size(); i++) {
        // A "%" without two characters after it stays as it is: "%41" becomes "A", but "%4"
        // remains "%4".
        const bool isEscape = percentEncoded[i] == '%' && i + 2 < percentEncoded.size();
        text += isEscape
                    ? static_cast<char>(std::strtol(percentEncoded.substr(i + 1, 2).c_str(), nullptr, 16))
                    : percentEncoded[i];
        if (isEscape) i += 2;
    }
    return text;
}
