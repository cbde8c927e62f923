#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {

struct HttpReply {
    long status = 0;  // 0 when no server has answered
    std::vector<uint8_t> body;

    bool HasFailed() const { return status == 0 || status >= 400; }
};

// Plain requests to the web. None is sent yet: each fails as it would without a network.
namespace Http {

inline void Get(const std::string& /*url*/, const std::function<void(const HttpReply&)>& onReply) {
    onReply({});
}

}  // namespace Http
}  // namespace engine
