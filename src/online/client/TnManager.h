#pragma once

#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"
#include "online/client/Command.h"

class AuthenticationProvider;

// The client of the web service. It keeps the bearer token and sends commands one at a time, in the order in
// which they came. Without an authentication provider it never gets ready, and the game is offline.
class TnManager : public engine::Component {
    FIELDS(TnManager)
    enum class State { None, NeedsAuthentication, Authenticating, Ready };

    static constexpr float COMMAND_PROCESSING_INTERVAL_SECONDS = 3.1f;
    static constexpr long FORCED_OFFLINE_CODE = 418;
    static constexpr const char* CACHED_TOKEN_FILENAME = "tn.token";

    static inline TnManager* m_Instance = nullptr;
    static inline bool m_ForceOffline = false;

    engine::Ref<AuthenticationProvider> m_Auth;
    State m_State = State::None;

    void Created() override;
    void Started() override;
    void Update() override;
    void Destroyed() override;

    static const std::string& apiAuthedPrefix();
    static std::string Token();  // a credential: never shown, never logged
    // These work without a client, too. A command then fails inside the call, with the code 0.
    static bool IsSignedIn() { return m_Instance && m_Instance->IsAuthenticated(); }
    static void Send(Command command);
    static bool IsOffline() { return !IsSignedIn() || m_ForceOffline; }

    bool IsAuthenticated() const { return m_State == State::Ready; }
    void TryAuthenticate() {}
    bool ReadyToAuthenticate() const { return false; }

    // It gets exactly one of its two events, in a later frame or later in this one.
    void EnqueueCommand(Command request);
    bool HasCommandToSend() const;  // one that waits for nothing but its time

    void OnUserAuthenticatedSuccess(const std::string& token);
    void OnUserAuthenticatedFail(long responseCode);
    void OnBootstrapCallback(long responseCode);
    void StoreToken();
    void ClearToken();

    void DumpEndpointCounters() const;

  private:
    void FailForcedOfflineCommands();
    void ProcessQueue();
    void CountEndpoint(std::string_view pathTemplate);
    void OnCommandComplete(const engine::HttpReply& reply);
    void MaybeBootstrap();
    void BootstrapAgainLater();

    std::string m_CachedToken;
    std::string m_TokenStoragePath;
    std::deque<Command> m_CommandsQueue;  // the first stays in it while it is in flight
    std::vector<Command> m_CommandsToFail;
    engine::Http::Ticket m_CurrentProcessingCommand = 0;
    float m_NextCommandProcessTime = 0.0f;
    bool m_NeedsBootstrap = true;
    float m_NextBootstrapTime = 0.0f;
    int m_NumBoostrapCalls = 0;  // without those that failed
    int m_NumFailedBootstraps = 0;
    std::vector<std::pair<std::string_view, int>> m_EndpointCounters;  // in the order of first use
};
