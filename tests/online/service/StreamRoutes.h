#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "tests/online/service/WebService.h"

// The part of WebService for live streams:
// one channel with its viewers, and the route that links the channel to an account.
class StreamRoutes {
  public:
    static constexpr const char* Key = "open-sesame-4711";
    static constexpr const char* Channel = "BridgeTroll";

    struct Submission {
        std::string id, viewer, payload, levelHash;
        int bits = 0;
    };

    explicit StreamRoutes(WebService& service);

    // A viewer suggests a bridge for the level that was pushed last. It waits until the game asks for
    // suggestions. The viewer's id is "id/" and the name. SubmitAddress takes the address of the bridge's
    // file, which may be wrong.
    Submission& Submit(const std::string& viewer, const engine::Bytes& bridge, int bits = 0);
    Submission& SubmitAddress(const std::string& viewer, const std::string& payload, int bits = 0);

    bool canUseBits = false;
    bool isLive = false;
    engine::Bytes level;  // the one that was pushed last, unpacked
    std::string levelHash;
    std::set<std::string> banned;  // ids of viewers
    std::vector<std::string> accepted;

  private:
    void Route(const std::string& method, const std::string& path, WebService::Handler handler);
    // Adds a route for a call that only changes something, and so has nothing to reply.
    void OnPost(const std::string& path, std::function<void(const WebService::Request&)> act);
    WebService::Reply Push(const WebService::Request& request);
    WebService::Reply Consume();
    WebService::Reply BanList() const;

    WebService& m_Service;
    std::vector<Submission> m_Waiting, m_LastSent;
    int m_NumSubmissions = 0;
};
