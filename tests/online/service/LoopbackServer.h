#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "tests/online/service/WebService.h"

// The HTTP server of WebService.
// Its threads only pass requests on to the test's thread, and send the replies.
class LoopbackServer {
  public:
    struct Call {
        WebService::Request request;
        // To be called once; a call that is destroyed without it gets 503.
        std::function<void(const WebService::Reply&)> answer;
    };

    LoopbackServer();
    ~LoopbackServer();  // waits for all calls, so destroy those that were taken before

    int Port() const;
    std::vector<Call> TakeCalls();
    static std::string Decode(const std::string& percentEncoded);

  private:
    struct State;
    std::unique_ptr<State> m_State;
};
