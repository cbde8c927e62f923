#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "engine/math/Vector2.h"
#include "foundation/Lives.h"
#include "streaming/KeloTwitchSuggestion.h"

class StreamService;
struct ConsumeReply;
struct StreamReply;

// The live stream, in which viewers propose bridges: the game pushes the level on screen to the stream
// service and pulls what they made of it. The game tells it what happens whether or not a stream runs.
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
    static inline OfLevel<std::shared_ptr<KeloTwitchSuggestion>>
        m_LastLoadedSuggestion{};                                    // also once it is deleted
    static inline OfLevel<std::string> m_BridgeHashForSimulation{};  // of the run that goes on, or went last

    // An edition that streams calls the first once the interface exists, and the second in every frame.
    static void Init(engine::Vector2 authorWindowPos, engine::Vector2 mainWindowPos, float mainWindowHeight,
                     bool windowCollapsed);
    static void UpdateManual();

    // The link to the streamer's account.
    static void LoadCachedKey();
    static void SaveCachedKey();  // for its owner's eyes only; a failure is a warning in the log
    static void AuthorizeWithKey(std::string key);
    static void DeAuthorize();
    static void DeleteCachedToken();
    static std::string GetCachedKeyPathAndFilename();

    static void StartStream();
    // The stream counts as stopped when these return, whatever the service will say.
    static void StopStream();
    static void StopStreamSilent();
    static bool IsStopUnanswered() { return m_StopUnanswered; }

    static void BanPlayer(const std::string& ownerId);
    static void UnBanPlayer(const std::string& ownerId);
    // The callback gets the error's text, which is empty when all went well.
    static void UnBanAllPlayers(std::function<void(const std::string&)> callback);

    static bool CanUseBits() { return m_CanUseBits; }
    static int GetBitsTier(int numBits);            // 0 for the most, 4 for the fewest
    static std::string GetBitsString(int numBits);  // markup: the tier's picture and the number in its colour

    static bool GameModeAllowsKeloTwitch();
    static void OnEnterMainMenuState();
    static void OnLayoutLoaded();
    // What a suggestion names its level by. Empty without a level.
    static std::string UpdateCurrentLayoutHash();

    // Who leaves a level loses the suggestions for it.
    static bool SessionIsActiveWithUnviewedSuggestions();
    static void ConfirmLeaveLevel(std::function<void()> okDelegate);

    static void LoadSuggestion(std::shared_ptr<KeloTwitchSuggestion> suggestion);  // in place of the bridge
    static bool IsLoadedSuggestionOnScreen();                                      // and unchanged

    // A run counts for a viewer only when the streamer left the bridge as it came.
    static bool BridgeForSimulationMatchesLastSuggestion();
    static void MarkLastLoadedSuggestionAsSimulated(const std::string& currentBridgeHash);
    // True when a viewer's bridge passed.
    static bool SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus status,
                                                 const std::string& currentBridgeHash);

    // Makes a suggestion of a viewer's bridge record, if it is a sound one and meant for this level.
    static void ConsumeSuggestion(const ConsumeReply& consumeReply, std::span<const uint8_t> bridgeBytes);

  private:
    static constexpr float PUSH_LAYOUT_INTERVAL_SECONDS = 1.5f;
    static constexpr float PULL_SUGGESTIONS_INTERVAL_SECONDS = 1.5f;
    static constexpr float CONSUME_PENDING_TIMEOUT_SECONDS = 10.0f;
    static constexpr float SEND_STREAM_OPTIONS_INTERVAL_SECONDS = 1.5f;
    static constexpr float FORCE_SEND_OPTIONS_INTERVAL_SECONDS = 60.0f;
    static constexpr float GRAB_BAN_LIST_INTERVAL_SECONDS = 5.0f;
    static constexpr float GRAB_MOD_LIST_INTERVAL_SECONDS = 5.0f;

    struct Options {
        bool allowSuggestions;
        int cooldownSeconds;
        bool subscribersOnly, moderated, bitsEnabled, bitsMandatory;

        static Options FromProfile();
        bool operator==(const Options&) const = default;
    };

    // What the streamer has said about a viewer, until the service has taken note of it.
    struct BanWish {
        bool isBan = false;
        bool isUnderWay = false;
    };

    static void ShowWindows();
    static void MaybeShowAuthor();
    static void MaybeStartAutoPlay();
    static void UpdateTimers();

    // KeloTwitchCalls.cpp
    static StreamService Service();
    static void SendStart();
    static void OnStopAnswered();
    static void OnStartStreamComplete(const StreamReply& reply);
    static bool StreamOptionsChangedSinceLastSend();
    static void SetStreamOptions();
    static void OnSetStreamOptionsComplete(const StreamReply& reply);
    static void GetBannedPlayers();
    static void SendBanWish(const std::string& ownerId);
    static void OnBanWishAnswered(const std::string& ownerId, bool wasBan, const StreamReply& reply);
    static void RefreshModeratorList();
    static void AcceptSubmission(const std::string& fileId);

    // KeloTwitchPush.cpp
    static void MaybePushLayout();
    static void PushLayout();
    static void PushLayout(std::span<const uint8_t> payload, const std::string& payload_md5,
                           const std::string& layout_md5);
    static void ForgetLastPush();

    // KeloTwitchPull.cpp
    static void MaybePullSuggestions();
    static void OnPullSuggestionsComplete(const StreamReply& reply);

    static inline std::string m_Key;  // a credential: never shown, never logged
    static inline bool m_StopUnanswered = false;
    static inline OfLevel<std::string>
        m_BridgeHashAsLoaded{};  // a viewer may have written it in another form

    static inline std::optional<Options> m_LastSentOptions;  // nothing else is sent before the options
    static inline float m_NextStreamOptionCheckTime = 0.0f;
    static inline int m_SetOptionsRetryCounter = 0;

    static inline float m_LastPushLayoutTime = 0.0f;
    static inline std::string m_LastPushMD5;
    static inline std::string m_LastPushLevelHash;
    static inline float m_LastPullSuggestionsTime = 0.0f;
    static inline bool m_ConsumePending = false;

    static inline std::map<std::string, BanWish> m_BanWishes;  // by the viewer's id
    static inline int m_NumBanAnswers = 0;  // a list that was asked for earlier is outdated

    static inline float m_GrabBanListTimer = 1.0f;
    static inline float m_GrabModListTimer = 1.0f;
    static inline float m_ForceSendOptionsTimer = 1.0f;
};
