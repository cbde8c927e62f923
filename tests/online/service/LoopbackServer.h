#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "tests/online/service/WebService.h"

// The socket of the tests' service. Its threads only carry requests in and replies out.
class LoopbackServer {
  public:
    struct Call {
        WebService::Request request;
        std::function<void(const WebService::Reply&)> answer;  // once; a call that is dropped gets 503
    };

    LoopbackServer();
    ~LoopbackServer();  // waits for all calls, so drop those first that were taken

    int Port() const;
    std::vector<Call> TakeCalls();
    static std::string Decode(const std::string& percentEncoded);

  private:
    struct State;
    std::unique_ptr<State> m_State;
};
