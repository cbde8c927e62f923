#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/math/Vector2.h"
#include "streaming/KeloTwitchSuggestion.h"

// The live stream, in which viewers propose bridges. The game tells it what happens whether or not one runs.
// It doesn't talk to the stream service yet, so none can be started.
class KeloTwitch {
  public:
    static constexpr int VIEWER_COOLDOWN_SECONDS_MIN = 5;
    static constexpr int VIEWER_COOLDOWN_SECONDS_MAX = 60;
    static constexpr engine::Vector2 DEFAULT_STREAMER_WINDOW_POS{-418.5f, 33.6f};
    static constexpr engine::Vector2 DEFAULT_AUTHOR_WINDOW_POS{0.0f, 242.0f};
    static constexpr float DEFAULT_STREAMER_WINDOW_HEIGHT = 295.0f;
    static constexpr const char* CACHED_TOKEN_FILENAME = "ti.token";

    static inline bool m_Authorized = false;
    static inline bool m_StreamStarting = false;
    static inline bool m_StreamStarted = false;
    static inline bool m_CanUseBits = false;
    static inline std::shared_ptr<KeloTwitchSuggestion> m_LastLoadedSuggestion;
    static inline std::string m_BridgeHashForSimulation;  // of the run that goes on, or went last

    // The link to the streamer's account.
    static void LoadCachedKey();
    static void AuthorizeWithKey(std::string key);
    static void DeAuthorize();
    static void DeleteCachedToken();
    static std::string GetCachedKeyPathAndFilename();

    static bool CanUseBits() { return m_CanUseBits; }
    static bool GameModeAllowsKeloTwitch();
    static void StopStreamSilent() { m_StreamStarted = false; }
    static void OnEnterMainMenuState() {}
    static void OnLayoutLoaded();

    // Who leaves a level loses the suggestions for it.
    static bool SessionIsActiveWithUnviewedSuggestions();
    static void ConfirmLeaveLevel(std::function<void()> okDelegate);

    // A run counts for a viewer only when the streamer left the bridge as it came.
    static bool BridgeForSimulationMatchesLastSuggestion();
    static void MarkLastLoadedSuggestionAsSimulated(const std::string& currentBridgeHash);
    // True when a viewer's bridge passed.
    static bool SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus status,
                                                 const std::string& currentBridgeHash);

  private:
    static void AcceptSubmission(const std::string& /*fileId*/) {}

    static inline std::string m_Key;  // a credential: never shown, never logged
};
