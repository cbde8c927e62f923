#pragma once

#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"
#include "online/client/Command.h"

class AuthenticationProvider;

// The client of the web service. Keeps the player's bearer token, and sends commands one at a time, in the
// order in which they were enqueued. Without an AuthenticationProvider the client never becomes ready, and
// the game is offline.
class TnManager : public engine::Component {
    FIELDS(TnManager)
    enum class State { None, NeedsAuthentication, Authenticating, Ready };

    static constexpr float COMMAND_PROCESSING_INTERVAL_SECONDS = 3.1f;
    // Response code of all commands while m_ForceOffline is set.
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
    static std::string Token();  // a secret: never show or log it
    // IsSignedIn and Send also work without a client. Send then fails the command at once, with the response
    // code 0.
    static bool IsSignedIn() { return m_Instance && m_Instance->IsAuthenticated(); }
    static void Send(Command command);
    static bool IsOffline() { return !IsSignedIn() || m_ForceOffline; }

    bool IsAuthenticated() const { return m_State == State::Ready; }
    // This edition has no sign-in that could be started from here.
    void TryAuthenticate() {}
    bool ReadyToAuthenticate() const { return false; }

    // Exactly one of the command's two events is invoked, later in this frame or in a later one.
    void EnqueueCommand(Command command);
    bool HasCommandToSend() const;  // false while a command is in flight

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
    // To bootstrap means to ask the service who is signed in (WorkshopBootstrap).
    void MaybeBootstrap();
    void ScheduleBootstrapRetry();
    void HurryBootstrapAfterOutage(const engine::HttpReply& reply);

    std::string m_CachedToken;
    std::string m_TokenStoragePath;
    std::deque<Command> m_CommandsQueue;    // a command stays at the front while it is in flight
    std::vector<Command> m_CommandsToFail;  // enqueued while m_ForceOffline was set
    engine::Http::RequestId m_CurrentProcessingCommand = 0;
    float m_NextCommandProcessTime = 0.0f;
    bool m_NeedsBootstrap = true;
    float m_NextBootstrapTime = 0.0f;
    int m_NumBoostrapCalls = 0;  // without failed calls
    int m_NumFailedBootstraps = 0;
    bool m_IsServiceAway = true;  // until a command succeeds
    // Calls per path, in the order of first use.
    std::vector<std::pair<std::string_view, int>> m_EndpointCounters;
};
